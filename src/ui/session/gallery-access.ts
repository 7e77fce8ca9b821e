import { useEffect, useState } from "react";
import { type Session } from "../../core/session";
import { trackingSubject } from "../../tracking";
import { useCore } from "../core";
import { useAuth } from "./auth-context";

/** Whether the sample screens may be shown: to test drivers, whom only the server knows. */
export function useGalleryAccess(enabled = true): "checking" | "allowed" | "denied" {
  const { scopedApi } = useCore().services;
  const { status, session, signInEnded } = useAuth();
  const [answer, setAnswer] = useState<{ session: Session; allowed: boolean } | null>(null);
  const subject = enabled && status === "signedIn" && !signInEnded ? trackingSubject(session) : null;

  useEffect(() => {
    if (!subject || !session) return;
    let current = true;
    const take = (allowed: boolean) => {
      if (current) setAnswer({ session, allowed });
    };
    scopedApi(subject)
      .testDriver(subject)
      .then(take, () => take(false));
    return () => {
      current = false;
    };
  }, [scopedApi, subject, session]);

  if (enabled && status === "loading") return "checking";
  if (!subject) return "denied";
  if (answer?.session !== session) return "checking";
  return answer?.allowed ? "allowed" : "denied";
}
