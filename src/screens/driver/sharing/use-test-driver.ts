import { useEffect, useState } from "react";
import { useCore } from "../../../ui/core";

/** Whether the server knows the driver as a test driver; false until it has said so. */
export function useTestDriver(subject: string): boolean {
  const { tracking } = useCore();
  const [verified, setVerified] = useState<string | null>(null);
  useEffect(() => {
    let current = true;
    tracking.isTestDriver(subject).then(
      (isTest) => {
        if (current) setVerified(isTest ? subject : null);
      },
      () => undefined,
    );
    return () => {
      current = false;
    };
  }, [tracking, subject]);
  return verified === subject;
}
