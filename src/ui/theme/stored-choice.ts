import { useCallback, useEffect, useRef, useState } from "react";
import { createChain } from "../../async/chain";
import { type Secure } from "../../services/sign-in/secure";

/** Where the phone keeps what its user prefers. */
export type Preferences = Pick<Secure, "readSecure" | "writeSecure">;

export interface StoredChoice<Choice> {
  /** Null until a choice has been read or made. */
  choice: Choice | null;
  /** Whether reading the stored choice is over, successful or not. */
  loaded: boolean;
  /** Applies a choice at once; the promise settles when the choice has been stored, or could not be. */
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
