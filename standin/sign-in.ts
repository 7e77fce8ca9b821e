import { type IncomingMessage, type ServerResponse } from "node:http";
import { createLocalJWKSet, exportJWK, generateKeyPair, jwtVerify } from "jose";
import { interactionPolicy, Provider } from "oidc-provider";
import { people, type Person } from "./people";

const clientId = "field-app";
const audience = "urn:platform:api";
const personBySub = new Map(people.map((person) => [person.sub, person]));

/** A real OpenID Connect server whose sign-in page lets you pick a person instead of asking for a password. */
export async function createSignIn(issuer: string) {
  const { privateKey } = await generateKeyPair("RS256", { extractable: true });
  const key = { ...(await exportJWK(privateKey)), alg: "RS256", use: "sig", kid: "standin" };
  const { n, e, kty, alg, kid } = key;
  const publicKeys = createLocalJWKSet({ keys: [{ n, e, kty: kty ?? "RSA", alg, kid }] });
  const redirects = [`${issuer}/auth`, "kelto://auth"];

  // There is nothing to consent to: the app belongs to the company that asks.
  const policy = interactionPolicy.base();
  policy.get("consent")?.checks.remove("native_client_prompt");

  const provider = new Provider(issuer, {
    jwks: { keys: [key] },
    clients: [
      {
        client_id: clientId,
        application_type: "native",
        token_endpoint_auth_method: "none",
        grant_types: ["authorization_code", "refresh_token"],
        response_types: ["code"],
        redirect_uris: redirects,
        post_logout_redirect_uris: redirects,
      },
    ],
    routes: {
      authorization: "/oauth2/authorize",
      token: "/oauth2/token",
      revocation: "/oauth2/revoke",
      userinfo: "/oauth2/userinfo",
      jwks: "/oauth2/jwks",
      end_session: "/oauth2/end-session",
    },
    cookies: { keys: ["a development server has no secrets"] },
    pkce: { required: () => true },
    scopes: ["openid", "email", "profile"],
    claims: { openid: ["sub"], email: ["email"], profile: ["name"] },
    conformIdTokenClaims: false,
    ttl: {
      AccessToken: 3600,
      IdToken: 3600,
      RefreshToken: 30 * 86_400,
      Session: 86_400,
      Grant: 30 * 86_400,
      Interaction: 3600,
    },
    issueRefreshToken: async () => true,
    features: {
      devInteractions: { enabled: false },
      revocation: { enabled: true },
      resourceIndicators: {
        enabled: true,
        defaultResource: () => audience,
        useGrantedResource: () => true,
        getResourceServerInfo: () => ({
          scope: "openid email profile",
          audience,
          accessTokenFormat: "jwt",
          accessTokenTTL: 3600,
          jwt: { sign: { alg: "RS256" } },
        }),
      },
    },
    extraTokenClaims: (_context, token) => {
      const person = "accountId" in token ? personBySub.get(token.accountId ?? "") : undefined;
      return person && { "cognito:groups": [person.role], username: person.email };
    },
    findAccount: (_context, sub) => {
      const person = personBySub.get(sub);
      return (
        person && {
          accountId: sub,
          claims: () => ({ sub, email: person.email, name: person.nameEn, "cognito:groups": [person.role] }),
        }
      );
    },
    loadExistingGrant: async (context) => {
      const { session, client } = context.oidc;
      if (!session?.accountId || !client) return undefined;
      const grant = new context.oidc.provider.Grant({
        accountId: session.accountId,
        clientId: client.clientId,
      });
      grant.addOIDCScope("openid email profile");
      grant.addResourceScope(audience, "openid email profile");
      await grant.save();
      return grant;
    },
    interactions: { policy, url: (_context, interaction) => `/sign-in-as/${interaction.uid}` },
  });
  const callback = provider.callback();

  /** The page that takes the place of a password: one button for each person. */
  async function choosePerson(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
    const sub = url.searchParams.get("sub");
    if (sub) {
      const result = { login: { accountId: sub } };
      return provider.interactionFinished(request, response, result, { mergeWithLastSubmission: false });
    }
    response.setHeader("Content-Type", "text/html; charset=utf-8");
    response.end(signInPage(url.pathname));
  }

  return {
    clientId,
    /** Answers the paths of the sign-in service; false for every other path. */
    async handle(request: IncomingMessage, response: ServerResponse, url: URL): Promise<boolean> {
      if (url.pathname.startsWith("/sign-in-as/")) await choosePerson(request, response, url);
      else if (/^\/(oauth2|\.well-known)\//.test(url.pathname)) await callback(request, response);
      else if (url.pathname === "/logout") logOut(response, url, redirects);
      else return false;
      return true;
    },
    async readToken(token: string): Promise<Person | null> {
      const verified = await jwtVerify(token, publicKeys, { issuer, audience }).catch(() => null);
      return personBySub.get(verified?.payload.sub ?? "") ?? null;
    },
  };
}

function logOut(response: ServerResponse, url: URL, redirects: string[]): void {
  const target = url.searchParams.get("logout_uri") ?? "";
  if (!redirects.includes(target)) {
    response.statusCode = 400;
    response.end("Unknown logout address");
    return;
  }
  const expired = "Expires=Thu, 01 Jan 1970 00:00:00 GMT; Path=/";
  response.setHeader("Set-Cookie", [`_session=; ${expired}`, `_session.sig=; ${expired}`]);
  response.writeHead(302, { Location: target }).end();
}

function signInPage(path: string): string {
  const buttons = people
    .map(
      ({ sub, nameEn, nameAr, role }) =>
        `<a href="${path}?sub=${sub}"><b>${nameEn}</b> <span lang="ar">${nameAr}</span><br>${role.replace("_", " ")}</a>`,
    )
    .join("");
  return `<!doctype html><html lang="en"><meta name="viewport" content="width=device-width">
<title>Sign in</title><style>
body { font: 16px/1.4 system-ui; max-width: 26rem; margin: 2rem auto; padding: 0 1rem }
a { display: block; padding: .8rem 1rem; margin: .5rem 0; border: 1px solid #9aa; border-radius: .5rem; color: #123; text-decoration: none }
</style><h1>Who are you today?</h1>${buttons}</html>`;
}
