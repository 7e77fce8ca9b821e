import {
  AuthRequest,
  type AuthSessionResult,
  type DiscoveryDocument,
  exchangeCodeAsync,
  Prompt,
  ResponseType,
  useAuthRequest,
} from "expo-auth-session";
import { getLinkingURL } from "expo-linking";
import { maybeCompleteAuthSession } from "expo-web-browser";
import { useEffect, useEffectEvent, useState } from "react";
import { type Clock } from "../../async/clock";
import { ignore } from "../../async/ignore";
import { withTimeLimit } from "../../async/time-limit";
import { config } from "../../config";
import { authRedirectUri, logoutPageClosed } from "../../device/sign-in-page";
import { SIGN_IN_TIMEOUT_MS } from "../../services/sign-in/endpoints";
import { type TokenSet } from "../../services/sign-in/secure";
import { useCore } from "../../ui/core";
import { AdaptedText, Button, Spoken } from "../../ui/kit";
import { useAuth } from "../../ui/session/auth-context";
import { useT } from "../../ui/theme/i18n";
import { useDiscovery } from "./use-discovery";

maybeCompleteAuthSession();

const { authority, clientId } = config.cognito;

/**
 * The sign-in at the firm's identity service. Android opens it in the phone's own browser, which remembers who was
 * there: only `Prompt.Login` and the logout page make it ask the next driver for his password.
 */
export function HostedSignIn() {
  const { phone, services } = useCore();
  const { clock } = phone;
  const { secure } = services;
  const t = useT();
  const { signInWithTokens } = useAuth();
  const [busy, setBusy] = useState(false);
  /** What the service says went wrong; "" when it says nothing. */
  const [error, setError] = useState<string | null>(null);
  const discovered = useDiscovery(authority);
  const isUnreachable = discovered === "unreachable";
  const discovery = isUnreachable ? null : discovered;
  const [request, , prompt] = useAuthRequest(
    {
      clientId,
      redirectUri: authRedirectUri(),
      responseType: ResponseType.Code,
      scopes: ["openid", "email", "profile"],
      prompt: Prompt.Login,
      usePKCE: true,
    },
    discovery,
  );

  async function finish(
    result: AuthSessionResult,
    sent: AuthRequest,
    service: DiscoveryDocument,
  ): Promise<void> {
    if (result.type !== "success" || !result.params.code) return;
    setBusy(true);
    setError(null);
    try {
      // A code counts once, but Expo knows the last answer until the app ends: after the next sign-out it would be sent
      // again.
      await secure.writeSecure("signInRequest", null).catch(ignore);
      await signInWithTokens(await exchange(clock, result.params.code, sent, service));
    } catch (error) {
      ignore(error);
      setError("");
    } finally {
      setBusy(false);
    }
  }

  async function signIn(): Promise<void> {
    if (!request || !discovery) return;
    await logoutPageClosed();
    const { state, codeVerifier } = request;
    // For `resume`, if the app ends behind the browser.
    await secure.writeSecure("signInRequest", JSON.stringify({ state, codeVerifier })).catch(ignore);
    const result = await prompt({ preferEphemeralSession: true });
    if (result.type === "error") return setError(result.error?.message ?? "");
    await finish(result, request, discovery);
  }

  /** Finishes the sign-in if Android has ended the app behind the browser: its answer has then started the app anew. */
  const resume = useEffectEvent(async (kept: string | null, service: DiscoveryDocument) => {
    const answer = getLinkingURL();
    if (!kept || !answer) return;
    const { state, codeVerifier } = JSON.parse(kept) as Pick<AuthRequest, "state" | "codeVerifier">;
    const sent = new AuthRequest({ clientId, redirectUri: authRedirectUri(), state });
    sent.codeVerifier = codeVerifier;
    await finish(sent.parseReturnUrl(answer), sent, service);
  });
  useEffect(() => {
    if (!discovery) return;
    secure
      .readSecure("signInRequest")
      .then((kept) => resume(kept, discovery))
      .catch(ignore);
  }, [discovery, secure]);

  const press = () => void signIn().catch(() => setError(""));
  return (
    <>
      <Button
        title={t(busy ? "common.loading" : "signIn.cognito.button")}
        disabled={!request || !discovery || busy}
        onPress={press}
      />
      <Spoken>
        {(isUnreachable || error !== null) && (
          <AdaptedText tone="danger" size="sm">
            {isUnreachable ? t("signIn.unreachable") : error || t("signIn.error")}
          </AdaptedText>
        )}
      </Spoken>
    </>
  );
}

async function exchange(
  clock: Clock,
  code: string,
  request: AuthRequest,
  discovery: DiscoveryDocument,
): Promise<TokenSet> {
  const { redirectUri, codeVerifier = "" } = request;
  const grant = { clientId, code, redirectUri, extraParams: { code_verifier: codeVerifier } };
  const ask = () => exchangeCodeAsync(grant, discovery);
  const answer = await withTimeLimit(clock, SIGN_IN_TIMEOUT_MS, ask);
  return {
    accessToken: answer.accessToken,
    idToken: answer.idToken ?? null,
    refreshToken: answer.refreshToken ?? null,
  };
}
