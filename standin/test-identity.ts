import { Hono } from "hono";
import { type TokenSet } from "../src/services/sign-in/secure";
import { testToken } from "../src/services/sign-in/testing/token";
import { type Person } from "./people";

/** A sign-in service for tests: the tokens' form, their lifetime, renewal and revocation, but no signature. */
export function createTestIdentity(options: { now: () => number; lifetimeMs?: number }) {
  const { now, lifetimeMs = 3_600_000 } = options;
  const accessTokens = new Map<string, { person: Person; expiresAt: number }>();
  const refreshTokens = new Map<string, Person>();
  let issued = 0;

  function issue(person: Person) {
    const iat = Math.floor(now() / 1000);
    const exp = iat + Math.floor(lifetimeMs / 1000);
    const claims = { sub: person.sub, iat, exp, "cognito:groups": [person.role], jti: String((issued += 1)) };
    const accessToken = testToken({ ...claims, token_use: "access" });
    accessTokens.set(accessToken, { person, expiresAt: exp * 1000 });
    return { accessToken, idToken: testToken({ ...claims, token_use: "id", email: person.email }) };
  }

  const service = new Hono()
    .post("/oauth2/token", async (context) => {
      const { grant_type: grant, refresh_token: token } = await context.req.parseBody();
      const person = grant === "refresh_token" ? refreshTokens.get(String(token)) : undefined;
      if (!person) return context.json({ error: "invalid_grant" }, 400);
      const { accessToken, idToken } = issue(person);
      const expiresIn = Math.floor(lifetimeMs / 1000);
      return context.json({
        access_token: accessToken,
        id_token: idToken,
        expires_in: expiresIn,
        token_type: "Bearer",
      });
    })
    .post("/oauth2/revoke", async (context) => {
      const { token } = await context.req.parseBody();
      refreshTokens.delete(String(token));
      return context.body(null, 200);
    });

  return {
    /** The tokens of a fresh sign-in. */
    signIn(person: Person): TokenSet {
      const refreshToken = `refresh-${(issued += 1)}`;
      refreshTokens.set(refreshToken, person);
      return { ...issue(person), refreshToken };
    },
    /** Refuses from now on to renew the sign-ins that exist. */
    endSignIns(): void {
      refreshTokens.clear();
    },
    async readToken(token: string): Promise<Person | null> {
      const known = accessTokens.get(token);
      return known && known.expiresAt > now() ? known.person : null;
    },
    /** Answers the sign-in service's own paths and leaves all others to `next`. */
    inFrontOf(next: typeof fetch): typeof fetch {
      return async (input, init) => {
        const request = new Request(input, init);
        const isOurs = new URL(request.url).pathname.startsWith("/oauth2/");
        return isOurs ? service.fetch(request) : next(request);
      };
    },
  };
}
