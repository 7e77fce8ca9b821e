import { type Role } from "@tarvo/domain/foundation/roles";
import { stubToken } from "@tarvo/domain/foundation/workspaces";
import { fallBackTo, ignore } from "../async/ignore";
import { createState } from "../async/state";
import { type Statements } from "../device/database";
import { type Driver } from "../driver/create";
import { whenRead } from "../driver/when-read";
import { type Services } from "../services/create";
import { clearTripsCache, pruneTripsCache } from "../services/platform/trips-cache";
import { identity } from "../services/sign-in/identity";
import { type RenewalEvent } from "../services/sign-in/renewal";
import { type TokenSet } from "../services/sign-in/secure";
import { forgetDamage, forgetRemains, INSTALLED_KEY } from "../services/sql/damaged-file";
import { createSqliteKv } from "../services/sql/key-value";
import { trackingSubject, type TrackingOperations } from "../tracking";
import { forgetOldTracking } from "../tracking/storage";
import {
  clearSalesmanCache,
  clearVisitPlans,
  forgetOldVisits,
  removeCustomerInsights,
} from "../visits/cache";
import { type Session, sessionFromTokens } from "./session";
import { keepTrackingUp, type UpkeepDeps } from "./tracking-upkeep";

const DAY_MS = 24 * 3_600_000;

export interface SessionState {
  /** "loading" until the stored tokens have been read once. */
  status: "loading" | "signedIn" | "signedOut";
  session: Session | null;
  /** The session is still shown, but its sign-in has ended, so nothing is sent until the next sign-in. */
  signInEnded: boolean;
  /** A sign-out is under way: on a slow network the session is still shown for seconds, but its trips are gone. */
  signingOut: boolean;
  /** How often the phone was too full to forget the sign-in, which then went on. */
  failedSignOuts: number;
}

export interface SessionKeeperDeps {
  services: Pick<
    Services,
    "accessToken" | "config" | "getDb" | "phone" | "renewal" | "secure" | "serverTime"
  >;
  tracking: UpkeepDeps["tracking"] &
    Pick<TrackingOperations, "allowDriverDutySession" | "endDriverDutySession" | "stopTripTracking">;
  driver: Pick<Driver, "driverRuntime" | "forgetDriverTrips" | "forgetOldForms" | "resumeDriverTrips">;
  /** Opens the page on which the identity service ends the sign-in as well. */
  openLogoutPage: () => Promise<unknown>;
}

export type SessionKeeper = ReturnType<typeof createSessionKeeper>;

/** Decides who is signed in on this phone; the only place where that changes. */
export function createSessionKeeper(deps: SessionKeeperDeps) {
  const { tracking } = deps;
  const { accessToken, config, getDb, phone, renewal, secure, serverTime } = deps.services;
  const { clock } = phone;
  const { getState, subscribe, change } = createState<SessionState>({
    status: "loading",
    session: null,
    signInEnded: false,
    signingOut: false,
    failedSignOuts: 0,
  });
  let started = false;
  /** The clean-up after an earlier installation: true if it may have changed the stored sign-in. */
  let firstRun = Promise.resolve(false);
  let tidiedAt = -Infinity;
  let upkeep: { status: string; subject: string | null; stop: () => void } | null = null;

  const sessionOf = (tokens: TokenSet) =>
    sessionFromTokens(tokens, { allowStub: config.authMode === "stub", nowSeconds: clock.now() / 1000 });

  function followUpkeep(): void {
    const { status, session, signInEnded } = getState();
    if (status === "loading") return;
    const subject = signInEnded ? null : trackingSubject(session);
    if (upkeep?.status === status && upkeep.subject === subject) return;
    upkeep?.stop();
    upkeep = { status, subject, stop: keepTrackingUp({ phone, tracking, accessToken }, subject) };
  }

  /** Ends the tracking of this driver, or of whoever is tracked if no subject is given. */
  async function endTracking(subject?: string): Promise<void> {
    await tracking.endDriverDutySession(subject).catch(ignore);
    await tracking.stopTripTracking(subject).catch(ignore);
  }

  /** Reads the stored sign-in and follows it from then on. Further calls do nothing. */
  function start(): void {
    if (started) return;
    started = true;
    subscribe(followUpkeep);
    renewal.subscribe(followRenewal);
    phone.appState.onChange((active) => {
      if (!active) return;
      if (isDriver()) tidyUp().catch(ignore);
      accessToken().catch(ignore);
      // After a failed sign-out the driver may begin shifts again, but the phone may have been too full to store
      // that, too.
      const { failedSignOuts, signingOut } = getState();
      if (failedSignOuts > 0 && !signingOut) void allowTracking();
    });
    firstRun = wipeEarlierInstallation().catch(fallBackTo(true));
    // Pictures that no form waits for are deleted at once, before somebody can open the camera and take new ones.
    phone.camera.forgetPictures("awaited").catch(ignore);
    restore().then(tidyUp).catch(ignore);
  }

  const isDriver = () => getState().session?.roles.includes("driver") ?? false;

  /**
   * Deletes what is too old to keep, once a day. A wrong date on the phone must not cost a driver the day's work, so for
   * drivers this waits until the server has told the time. For others the phone's time will do.
   */
  async function tidyUp(): Promise<void> {
    const db = await getDb();
    const serverNow = isDriver() ? await serverTime() : clock.now();
    if (Math.abs(serverNow - tidiedAt) < DAY_MS) return;
    tidiedAt = serverNow;
    await removeCustomerInsights(db).catch(ignore);
    const now = Math.min(clock.now(), serverNow);
    await forgetOldTracking(db, now)
      .then(() => pruneTripsCache(db, now))
      .catch(ignore);
    await deps.driver.forgetOldForms(serverNow);
  }

  async function restore(): Promise<void> {
    let tokens = await readTokens();
    // Tokens may be left from an earlier installation, so they are read again once that is cleared. Without tokens
    // the sign-in page need not wait for the database.
    if (tokens && (await firstRun)) tokens = await readTokens();
    const session = tokens && sessionOf(tokens);
    if (getState().status !== "loading") return;
    // The session is set before the status shows it, so that a renewal which ends or replaces it meanwhile has its
    // effect.
    change({ session });
    const subject = trackingSubject(session);
    // Position sharing, which starts along with the first page, would hold up the trips that this page shows.
    if (subject) await whenRead(deps.driver.driverRuntime(subject));
    // If somebody has signed in meanwhile, that session stays.
    if (getState().status !== "loading") return;
    // The app may have been closed in the middle of a sign-out, so a driver who is still signed in is allowed to
    // begin shifts again.
    void followTrackedDriver(null, subject);
    change({ status: session ? "signedIn" : "signedOut" });
    if (session) accessToken().catch(ignore);
    else if (tokens) secure.clearTokens().catch(ignore);
    else forgetLeftWork().catch(ignore);
  }

  /**
   * Deletes work that the last sign-out has left because the disk was full. A visit in progress stays for a week, since
   * its sign-in may have ended by itself.
   */
  async function forgetLeftWork(): Promise<void> {
    // This fails while the key store can't be read, and then nothing is deleted, since somebody may be signed in.
    if ((await secure.read("accessToken")) !== null) return;
    const db = await getDb();
    if (getState().status !== "signedOut") return;
    // All deletions are asked for at once, so that none hits what the next sign-in stores.
    await Promise.all([clearTripsCache(db), clearVisitPlans(db), forgetOldVisits(db, clock.now())]);
    await emptyJournal(db);
    await forgetRemains(getDb, phone.files);
  }

  const readTokens = () => secure.readTokens().catch(fallBackTo(null));

  /** The key store outlives an uninstalled app; the database does not. */
  async function wipeEarlierInstallation(): Promise<boolean> {
    const kv = createSqliteKv(await getDb());
    if (await kv.get(INSTALLED_KEY)) return false;
    await secure.clearTokens();
    await kv.set(INSTALLED_KEY, new Date(clock.now()).toISOString());
    return true;
  }

  function followRenewal(event: RenewalEvent): void {
    const before = trackingSubject(getState().session);
    if (event.type === "ended") {
      if (before) void endTracking(before);
      return change({ signInEnded: true });
    }
    const session = sessionOf(event.tokens);
    if (!session) return;
    void followTrackedDriver(before, trackingSubject(session));
    change({ session, signInEnded: false });
  }

  /**
   * Ends the tracking of a driver whose role a renewed token has taken away, and allows it again for one who has got
   * it back.
   */
  async function followTrackedDriver(before: string | null, now: string | null): Promise<void> {
    if (before === now) return;
    if (before) await endTracking(before);
    if (now) await tracking.allowDriverDutySession(now).catch(ignore);
  }

  /** Lets a driver begin shifts again after an unfinished sign-out, which had forbidden that. */
  async function allowTracking(): Promise<void> {
    const { session, signInEnded } = getState();
    if (!signInEnded) await followTrackedDriver(null, trackingSubject(session));
  }

  async function signInWithTokens(tokens: TokenSet): Promise<void> {
    const session = sessionOf(tokens);
    if (!session) throw new Error("Token is invalid or expired");
    await firstRun;
    const driver = trackingSubject(session);
    if (driver !== trackingSubject(getState().session)) {
      await secure.clearDispatchContact();
      await endTracking();
    }
    renewal.reset();
    try {
      await secure.writeTokens(tokens);
      if (driver) await tracking.allowDriverDutySession(driver);
    } catch (error) {
      // Tokens left behind would sign this person in at the next start.
      await secure.clearTokens().catch(ignore);
      throw error;
    }
    renewal.reset(tokens);
    change({ status: "signedIn", session, signInEnded: false });
  }

  /** A second tap changes nothing, since it could otherwise end the next sign-in. */
  async function signOut(): Promise<void> {
    const { session, signingOut } = getState();
    if (signingOut) return;
    change({ signingOut: true });
    // The duty ends first, since its end can be sent only while the tokens are still there.
    const tokens = await endTracking().then(readTokens);
    const isOut = await endSession(tokens).finally(() => change({ signingOut: false }));
    if (session?.mode !== "cognito") return;
    // The identity service should forget the sign-in as well.
    if (tokens?.refreshToken) void renewal.revoke(tokens.refreshToken);
    if (isOut && config.cognito.domain && config.cognito.clientId) await deps.openLogoutPage().catch(ignore);
  }

  /** Returns false when the phone can't forget the sign-in. */
  async function endSession(tokens: TokenSet | null): Promise<boolean> {
    const { session, signInEnded } = getState();
    const staying = signInEnded ? session : null;
    // The visit in progress is deleted last, since somebody whom the phone can't sign out goes on with it.
    await forgetWork(session).catch(ignore);
    await forgetDamage(getDb, phone.files).catch(ignore);
    phone.camera.forgetPictures("none").catch(ignore);
    // The renewal is reset before and after the tokens are cleared, so that none under way brings them back.
    renewal.reset();
    try {
      await secure.clearTokens();
    } catch (error) {
      ignore(error);
      await goOn(tokens);
      return false;
    }
    renewal.reset();
    change({ status: "signedOut", session: null, signInEnded: false });
    // This deletes the visit in progress, and what a screen that was still open may have saved from a late answer.
    await forgetVisits(staying).catch(ignore);
    return true;
  }

  /**
   * Lets the sign-in go on when the phone is too full to forget it: tokens that only look deleted would be back at
   * the next start.
   */
  async function goOn(tokens: TokenSet | null): Promise<void> {
    if (tokens) await secure.writeTokens(tokens).catch(ignore);
    renewal.reset();
    await allowTracking();
    deps.driver.resumeDriverTrips();
    change({ failedSignOuts: getState().failedSignOuts + 1 });
  }

  async function forgetWork(staying: Session | null): Promise<void> {
    await deps.driver.forgetDriverTrips();
    await forgetVisits(staying);
  }

  /**
   * Deletes what is saved of visits. Whoever stays signed in, or only renews an ended sign-in, keeps the visit in
   * progress.
   */
  async function forgetVisits(staying: Session | null): Promise<void> {
    const db = await getDb();
    await clearSalesmanCache(db, staying && identity(staying.accessToken));
    await emptyJournal(db);
  }

  return {
    start,
    getState,
    subscribe,
    signInWithTokens,
    signInWithStub: (role: Role) =>
      signInWithTokens({ accessToken: stubToken(role), idToken: null, refreshToken: null }),
    signOut,
  };
}

/** Empties the database's journal, in which deleted rows can still be read. */
async function emptyJournal(db: Statements): Promise<void> {
  await db.run("PRAGMA wal_checkpoint(TRUNCATE)");
}
