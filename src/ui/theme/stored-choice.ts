import { useCallback, useEffect, useRef, useState } from "react";
import { createChain } from "../../async/chain";
import { type Secure } from "../../services/sign-in/secure";

/** Where the phone keeps what its user prefers. */
export type Preferences = Pick<Secure, "readSecure" | "writeSecure">;

export interface StoredChoice<Choice> {
  /** Null until one was read or made. */
  choice: Choice | null;
  /** The stored choice was read, or could not be. */
  loaded: boolean;
  /** Counts at once; the promise follows the write. */
  choose(choice: Choice): Promise<void>;
}

/** A preference kept on the phone. What the user picks is never undone by a slower read of the former choice. */
export function useStoredChoice<Choice extends string>(
  { readSecure, writeSecure }: Preferences,
  name: "theme" | "locale",
  parse: (stored: string | null) => Choice | null,
): StoredChoice<Choice> {
  const [choice, setChoice] = useState<Choice | null>(null);
  const [loaded, setLoaded] = useState(false);
  const [inOrder] = useState(createChain);
  const chosen = useRef(false);

  useEffect(() => {
    let shown = true;
    const take = (stored: string | null) => {
      if (!shown) return;
      if (!chosen.current) setChoice(parse(stored));
      setLoaded(true);
    };
    readSecure(name).then(take, () => take(null));
    return () => {
      shown = false;
    };
  }, [readSecure, name, parse]);

  const choose = useCallback(
    (next: Choice) => {
      chosen.current = true;
      setChoice(next);
      return inOrder(() => writeSecure(name, next));
    },
    [inOrder, writeSecure, name],
  );

  return { choice, loaded, choose };
}
