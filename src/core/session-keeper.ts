import { type Role } from "@tarvo/domain/foundation/roles";
import { stubToken } from "@tarvo/domain/foundation/workspaces";
import { fallBackTo, ignore } from "../async/ignore";
import { createState } from "../async/state";
import { type Statements } from "../device/database";
import { type Driver } from "../driver/create";
import { whenRead } from "../driver/when-read";
import { type Services } from "../services/create";
import { identity } from "../services/sign-in/identity";
import { type RenewalEvent } from "../services/sign-in/renewal";
import { type TokenSet } from "../services/sign-in/secure";
import { forgetDamage, forgetRemains, INSTALLED_KEY } from "../services/sql/damaged-file";
import { createSqliteKv } from "../services/sql/key-value";
import { type TrackingOperations } from "../tracking/base/operations";
import { clearTripsCache } from "../tracking/base/trips-cache";
import { trackingSubject } from "../tracking/subject";
import { clearSalesmanCache, clearVisitPlans, removeCustomerInsights } from "../visits/cache";
import { forgetOld } from "./forget-old";
import { type Session, sessionFromTokens } from "./session";
import { keepTrackingUp, type UpkeepDeps } from "./tracking-upkeep";

export interface SessionState {
  /** "loading" until the stored tokens have been read once. */
  status: "loading" | "signedIn" | "signedOut";
  session: Session | null;
  /** The session stays on show, but its sign-in has ended: nothing is sent until the next one. */
  signInEnded: boolean;
  /** How often the phone was too full to forget the sign-in, which then went on. */
  failedSignOuts: number;
}

export interface SessionKeeperDeps {
  services: Pick<
    Services,
    "accessToken" | "config" | "firstAgeTime" | "getDb" | "phone" | "renewal" | "secure"
  >;
  tracking: UpkeepDeps["tracking"] &
    Pick<TrackingOperations, "allowDriverDutySession" | "endDriverDutySession" | "stopTripTracking">;
  driver: Pick<Driver, "driverRuntime" | "forgetDriverTrips" | "forgetOldForms" | "resumeDriverTrips">;
  /** Ends the sign-in at the identity service as well; a page of its own shows that. */
  openLogoutPage: () => Promise<unknown>;
}

export type SessionKeeper = ReturnType<typeof createSessionKeeper>;

/** Decides who is signed in on this phone; the only place where that changes. */
export function createSessionKeeper(deps: SessionKeeperDeps) {
  const { tracking } = deps;
  const { accessToken, config, firstAgeTime, getDb, phone, renewal, secure } = deps.services;
  const { clock } = phone;
  const { getState, subscribe, change } = createState<SessionState>({
    status: "loading",
    session: null,
    signInEnded: false,
    failedSignOuts: 0,
  });
  let started = false;
  /** Whether the stored sign-in may have changed with it. */
  let firstRun = Promise.resolve(false);
  let signingOut = false;
  let upkeep: { status: string; subject: string | null; stop: () => void } | null = null;

  const sessionOf = (tokens: TokenSet) =>
    sessionFromTokens(tokens, { allowStub: config.authMode === "stub", nowSeconds: clock.now() / 1000 });

  function followUpkeep(): void {
    const { status, session, signInEnded } = getState();
    if (status === "loading") return;
    const subject = signInEnded ? null : trackingSubject(session);
    if (upkeep?.status === status && upkeep.subject === subject) return;
    upkeep?.stop();
    upkeep = { status, subject, stop: keepTrackingUp({ phone, tracking }, subject) };
  }

  /** Without a subject: whoever is tracked. */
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
      accessToken().catch(ignore);
      // The phone may have been too full for that, too.
      if (getState().failedSignOuts > 0 && !signingOut) void allowTracking();
    });
    firstRun = wipeEarlierInstallation().catch(fallBackTo(true));
    // Before anybody can open the camera.
    phone.camera.forgetPictures("awaited").catch(ignore);
    restore().then(tidyUp).catch(ignore);
  }

  /** A wrong date on the phone must not cost a driver the day's work. Without a driver the phone's clock will do. */
  async function tidyUp(): Promise<void> {
    await getDb().then(removeCustomerInsights).catch(ignore);
    const isDriver = getState().session?.roles.includes("driver");
    const now = isDriver ? await firstAgeTime : clock.now();
    await forgetOld(await getDb(), now).catch(ignore);
    await deps.driver.forgetOldForms(now);
  }

  async function restore(): Promise<void> {
    let tokens = await readTokens();
    // They may be of an earlier installation. Without any, the sign-in page need not wait for the database.
    if (tokens && (await firstRun)) tokens = await readTokens();
    const session = tokens && sessionOf(tokens);
    if (getState().status !== "loading") return;
    // Known before it shows, so that what a renewal says meanwhile counts.
    change({ session });
    const subject = trackingSubject(session);
    // Position sharing, which starts along with the first page, would hold up the trips that this page shows.
    if (subject) await whenRead(deps.driver.driverRuntime(subject));
    // Somebody has signed in meanwhile.
    if (getState().status !== "loading") return;
    // The app may have been closed in the middle of a sign-out: who is still signed in may start duties.
    void followTrackedDriver(null, subject);
    change({ status: session ? "signedIn" : "signedOut" });
    if (session) accessToken().catch(ignore);
    else if (tokens) secure.clearTokens().catch(ignore);
    else forgetLeftWork().catch(ignore);
  }

  /**
   * A full disk may have kept it at the last sign-out. A visit in progress stays: its sign-in may have ended by
   * itself.
   */
  async function forgetLeftWork(): Promise<void> {
    // Fails while the key store can't be read: somebody may be signed in.
    if ((await secure.read("accessToken")) !== null) return;
    const db = await getDb();
    if (getState().status !== "signedOut") return;
    // Both are under way before the next sign-in can store anything.
    await Promise.all([clearTripsCache(db), clearVisitPlans(db)]);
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

  /** A renewed token may have taken the driver's role away, or given it back. */
  async function followTrackedDriver(before: string | null, now: string | null): Promise<void> {
    if (before === now) return;
    if (before) await endTracking(before);
    if (now) await tracking.allowDriverDutySession(now).catch(ignore);
  }

  /** For a driver whom an unfinished sign-out has kept from beginning shifts. */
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
      // Left behind, the tokens would sign this person in at the next start.
      await secure.clearTokens().catch(ignore);
      throw error;
    }
    renewal.reset(tokens);
    change({ status: "signedIn", session, signInEnded: false });
  }

  /** A second tap changes nothing: it could otherwise hit the next sign-in. */
  async function signOut(): Promise<void> {
    if (signingOut) return;
    signingOut = true;
    const { session } = getState();
    // While the tokens are still there, the end of a duty can still be sent.
    const tokens = await endTracking().then(readTokens);
    const isOut = await endSession(tokens).finally(() => (signingOut = false));
    if (session?.mode !== "cognito") return;
    // The identity service should forget it as well.
    if (tokens?.refreshToken) void renewal.revoke(tokens.refreshToken);
    if (isOut && config.cognito.domain && config.cognito.clientId) await deps.openLogoutPage().catch(ignore);
  }

  /** False when the phone can't forget the sign-in. */
  async function endSession(tokens: TokenSet | null): Promise<boolean> {
    const { session, signInEnded } = getState();
    const renewing = signInEnded ? session : null;
    // A visit in progress goes last: whoever the phone can't sign out goes on with it.
    await forgetWork(session).catch(ignore);
    await forgetDamage(getDb, phone.files).catch(ignore);
    phone.camera.forgetPictures("none").catch(ignore);
    // Before and after: no renewal under way may bring the tokens back.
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
    // So does what a screen that was still open may have kept of a late answer.
    await forgetVisits(renewing).catch(ignore);
    return true;
  }

  /** What a full phone can't delete only looks deleted, and is back at the next start: so the sign-in goes on. */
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
    await clearTripsCache(await getDb());
  }

  /** Who stays, or only renews an ended sign-in, keeps the visit in progress. */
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

/** What was deleted still stands there. */
async function emptyJournal(db: Statements): Promise<void> {
  await db.run("PRAGMA wal_checkpoint(TRUNCATE)");
}
