import { type Clock } from "../../async/clock";
import { fallBackTo, ignore } from "../../async/ignore";
import { withTimeLimit } from "../../async/time-limit";
import { type Network } from "../../device/network";
import { SIGN_IN_TIMEOUT_MS, type SignInEndpoints } from "./endpoints";
import { asClaims, type Claims, decodeJwtPayload } from "./jwt";
import { type TokenSet } from "./secure";
import { isSecureAddress } from "./secure-address";
import { SignInUnreachableError } from "./sign-in-unreachable";

/** A token with this much time left, or less, is renewed. */
const RENEW_BEFORE_MS = 60_000;
/** A caller whose token was turned away gets a new one at most this often. */
const RENEW_AGAIN_AFTER_MS = 30_000;
/**
 * How long the sign-in service isn't asked again after a request without a usable answer, unless the network comes
 * back: repeated taps must not each ask. Uploads in the background, which come every 15 s, wait longer.
 */
const ASK_AGAIN_AFTER_MS = 3_000;
const UPLOADS_ASK_AGAIN_AFTER_MS = 20_000;
/**
 * How often an exchange is tried while the network changes. The second try may still fail, since a phone finds a cell
 * some seconds before the internet.
 */
const MAX_TRIES = 3;
/** Refusals of the app itself, as while it is switched off at the service. The driver's refresh token is still good. */
const APP_REFUSALS = ["invalid_client", "unauthorized_client"];

export type RenewalEvent = { type: "renewed"; tokens: TokenSet } | { type: "ended" };

export interface RenewalOptions {
  read: () => Promise<TokenSet | null>;
  /** Writes the tokens when its turn has come, provided `isDue` then says so. */
  write: (tokens: TokenSet, isDue: () => Promise<boolean>) => Promise<void>;
  endpoints: () => Promise<SignInEndpoints | null>;
  clientId: string;
  clock: Clock;
  network: Pick<Network, "onChange">;
  fetchImpl: typeof fetch;
  timeoutMs?: number;
}

/**
 * What became of one refresh token: a new set, refused for good ("ended"), overtaken by a sign-in or sign-out
 * ("stale"), or no usable answer.
 */
type Outcome = TokenSet | "ended" | "stale" | "unreachable";

/** Hands out the access token and renews it in time, with one exchange however many callers ask at once. */
export function createRenewal(options: RenewalOptions) {
  const { read, write, endpoints, clientId, clock, network, fetchImpl } = options;
  const { timeoutMs = SIGN_IN_TIMEOUT_MS } = options;
  const listeners = new Set<(event: RenewalEvent) => void>();
  /** Rises with every sign-in and sign-out; an exchange of an older epoch has no say any more. */
  let epoch = 0;
  let inFlight: { refreshToken: string; outcome: Promise<Outcome> } | null = null;
  /** The sign-in service's time minus the phone's. */
  let clockOffset = 0;
  let renewedAt: number | null = null;
  let unreachableAt: number | null = null;
  /** Counts the changes after which the phone is online, since each may be the way out of a dead zone. */
  let networkChanges = 0;
  /** How many network changes there had been when the last failed request was sent. */
  let changesBeforeFailure = 0;
  let endedToken: string | null = null;
  /** Stops waiting for the end of a token that can't be renewed. */
  let cancelEnd = () => {};

  network.onChange((online) => {
    if (!online) return;
    networkChanges += 1;
    unreachableAt = null;
  });

  /**
   * The access token to use now, or null when nobody is signed in any more. `renew` asks for a new one after
   * the server has turned the present one away.
   */
  function accessToken(ask?: { renew: true }): Promise<string | null> {
    return currentToken(ask?.renew ?? false, ASK_AGAIN_AFTER_MS);
  }

  /** The access token for work in the background, for which nobody waits. */
  function uploadToken(ask?: { renew: true }): Promise<string | null> {
    return currentToken(ask?.renew ?? false, UPLOADS_ASK_AGAIN_AFTER_MS);
  }

  async function currentToken(renew: boolean, askAgainAfterMs: number): Promise<string | null> {
    const begun = epoch;
    const tokens = await read();
    const mayRenew = renew && !isRecent(renewedAt, RENEW_AGAIN_AFTER_MS);
    if (!tokens || isGood(tokens, mayRenew)) return tokens?.accessToken ?? null;

    const { refreshToken } = tokens;
    const outcome =
      refreshToken === null ? "ended" : await shareExchange(tokens, refreshToken, askAgainAfterMs);
    if (outcome === "stale" || epoch !== begun) return lookAgain();
    if (outcome === "ended") return renew ? end(tokens) : tokenUntilItsEnd(tokens);
    return outcome === "unreachable" ? whileAlive(tokens) : outcome.accessToken;
  }

  /** Judges the tokens that were stored during the exchange, without another exchange. */
  async function lookAgain(): Promise<string | null> {
    const tokens = await read();
    if (!tokens || isGood(tokens, false)) return tokens?.accessToken ?? null;
    return tokens.refreshToken === null ? tokenUntilItsEnd(tokens) : whileAlive(tokens);
  }

  function tokenUntilItsEnd(tokens: TokenSet): string | null {
    if (!isAlive(tokens)) return end(tokens);
    // The end is told in time, also if nobody asks for a token then.
    cancelEnd();
    cancelEnd = clock.after(timeLeft(tokens.accessToken)!, () => void accessToken().catch(ignore));
    return tokens.accessToken;
  }

  function whileAlive(tokens: TokenSet): string {
    if (isAlive(tokens)) return tokens.accessToken;
    throw new SignInUnreachableError();
  }

  function end({ accessToken: token }: TokenSet): null {
    if (token !== endedToken) {
      endedToken = token;
      announce({ type: "ended" });
    }
    return null;
  }

  function isGood({ accessToken: token }: TokenSet, renew: boolean): boolean {
    const left = timeLeft(token);
    return left === null || (left > RENEW_BEFORE_MS && !renew);
  }

  function isAlive({ accessToken: token }: TokenSet): boolean {
    return (timeLeft(token) ?? 0) > 0;
  }

  /** How many ms a token still lasts; null for one that never runs out, such as a development token. */
  function timeLeft(token: string): number | null {
    const expiry = seconds(decodeJwtPayload(token), "exp");
    return expiry === null ? null : expiry * 1000 - (clock.now() + clockOffset);
  }

  function isRecent(at: number | null, ms: number): boolean {
    const since = at === null ? -1 : clock.now() - at;
    // After the phone's clock was set back, the time since then is negative and tells nothing.
    return since >= 0 && since < ms;
  }

  async function shareExchange(
    tokens: TokenSet,
    refreshToken: string,
    askAgainAfterMs: number,
  ): Promise<Outcome> {
    if (inFlight?.refreshToken === refreshToken) {
      const [begun, changes] = [epoch, networkChanges];
      const outcome = await inFlight.outcome;
      // A caller who came after a network change needs a new request if the failed one was sent before that change.
      const isOutdated = outcome === "unreachable" && epoch === begun && changesBeforeFailure < changes;
      return isOutdated ? shareExchange(tokens, refreshToken, askAgainAfterMs) : outcome;
    }
    if (isRecent(unreachableAt, askAgainAfterMs)) return "unreachable";
    const outcome = exchangeAcrossChanges(tokens, refreshToken).then((result) => {
      if (inFlight?.outcome === outcome) inFlight = null;
      return result;
    });
    inFlight = { refreshToken, outcome };
    return outcome;
  }

  /**
   * Tries again when the network has changed since the first try. Never twice at once: the service may take that for a
   * stolen refresh token, and end the sign-in.
   */
  async function exchangeAcrossChanges(tokens: TokenSet, refreshToken: string): Promise<Outcome> {
    const begun = epoch;
    const changesAtFirst = networkChanges;
    for (let tries = 1; ; tries += 1) {
      const changesBefore = networkChanges;
      const outcome = await exchange(tokens, refreshToken).catch((): Outcome => "unreachable");
      if (outcome !== "unreachable" || epoch !== begun) return outcome;
      changesBeforeFailure = changesBefore;
      // A failure tells nothing about the present network if that has changed during the request.
      if (networkChanges === changesBefore) unreachableAt = clock.now();
      if (networkChanges === changesAtFirst || tries === MAX_TRIES) return outcome;
    }
  }

  async function exchange(tokens: TokenSet, refreshToken: string): Promise<Outcome> {
    const begun = epoch;
    const address = (await endpoints().catch(fallBackTo(null)))?.token;
    if (!isSecureAddress(address) || !clientId) return "unreachable";
    const form = { grant_type: "refresh_token", client_id: clientId, refresh_token: refreshToken };
    const askedAt = clock.now();
    const { status, body } = await post(address, form, async (answer) => ({
      status: answer.status,
      body: asClaims(await answer.json()),
    }));
    // An answer that comes after the time limit has waited for the phone to wake, so its time must not set the clock.
    const isFresh = clock.now() - askedAt <= timeoutMs;

    if (status === 400 || status === 401) {
      if (typeof body?.error !== "string" || APP_REFUSALS.includes(body.error)) return "unreachable";
      const replaced = await replaceTokens(refreshToken, begun, { ...tokens, refreshToken: null });
      return replaced ? "ended" : "stale";
    }
    const renewed = status >= 200 && status < 300 ? renewedTokens(tokens, body) : null;
    if (!renewed) return "unreachable";
    const replaced = await replaceTokens(refreshToken, begun, renewed);
    if (!replaced || epoch !== begun) return "stale";
    if (isFresh) learnClock(renewed);
    renewedAt = clock.now();
    announce({ type: "renewed", tokens: renewed });
    return renewed;
  }

  /**
   * Stores the new tokens. Returns false when a sign-in or sign-out came in between, which has the last word; a
   * failed write is no reason to withhold the new tokens.
   */
  async function replaceTokens(refreshToken: string, begun: number, next: TokenSet): Promise<boolean> {
    let isOwner = false;
    const stillOwner = async () => {
      const stored = await read().catch(fallBackTo(null));
      isOwner = epoch === begun && stored?.refreshToken === refreshToken;
      return isOwner;
    };
    await write(next, stillOwner).catch(ignore);
    return isOwner;
  }

  function post<Result>(
    address: string,
    form: Record<string, string>,
    readAnswer: (answer: Response) => Promise<Result>,
  ): Promise<Result> {
    return withTimeLimit(clock, timeoutMs, async (signal) => {
      const answer = await fetchImpl(address, {
        method: "POST",
        headers: { Accept: "application/json", "Content-Type": "application/x-www-form-urlencoded" },
        body: Object.entries(form)
          .map((field) => field.map(encodeURIComponent).join("="))
          .join("&"),
        signal,
      });
      return readAnswer(answer);
    });
  }

  function learnClock(tokens: TokenSet): void {
    const issued = seconds(decodeJwtPayload(tokens.accessToken), "iat");
    if (issued !== null) clockOffset = issued * 1000 - clock.now();
  }

  function announce(event: RenewalEvent): void {
    for (const listener of [...listeners]) {
      try {
        listener(event);
      } catch (error) {
        // The other listeners must hear of the event all the same.
        ignore(error);
      }
    }
  }

  function subscribe(listener: (event: RenewalEvent) => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  }

  /**
   * To be called before the stored tokens are written or cleared by a sign-in or sign-out, and after it with
   * the new tokens, if any: an exchange under way then neither writes nor announces anything.
   */
  function reset(tokens?: TokenSet): void {
    epoch += 1;
    inFlight = null;
    cancelEnd();
    endedToken = null;
    renewedAt = null;
    unreachableAt = null;
    clockOffset = 0;
    if (tokens) learnClock(tokens);
  }

  /** Asks the service to forget a refresh token. Never fails: nobody waits for the answer. */
  async function revoke(token: string): Promise<void> {
    try {
      const address = (await endpoints())?.revocation;
      if (!isSecureAddress(address) || !clientId) return;
      await post(address, { token, client_id: clientId }, async () => undefined);
    } catch (error) {
      // A token that isn't revoked runs out by itself.
      ignore(error);
    }
  }

  return { accessToken, uploadToken, subscribe, reset, revoke };
}

/** The new set, when the answer holds a token of the same user; what it leaves out stays as it was. */
function renewedTokens(old: TokenSet, body: Claims | null): TokenSet | null {
  const accessToken = text(body?.access_token);
  const claims = accessToken === null ? null : decodeJwtPayload(accessToken);
  if (accessToken === null || seconds(claims, "exp") === null) return null;
  if (claims?.sub !== decodeJwtPayload(old.accessToken)?.sub) return null;
  return {
    accessToken,
    idToken: text(body?.id_token) ?? old.idToken,
    refreshToken: text(body?.refresh_token) ?? old.refreshToken,
  };
}

const text = (value: unknown): string | null => (typeof value === "string" && value !== "" ? value : null);

function seconds(claims: Claims | null, name: "exp" | "iat"): number | null {
  const value = claims?.[name];
  return typeof value === "number" && Number.isFinite(value) ? value : null;
}
