import { createContext, type Dispatch, type SetStateAction, useContext, useLayoutEffect } from "react";

/** Sets how many questions and countdowns in a footer need room from the page above; null outside of a footer. */
export const FooterRoom = createContext<Dispatch<SetStateAction<number>> | null>(null);

/** Gives a question or a countdown in a footer room from the page above, for as long as it is shown. */
export function useFooterRoom(): void {
  const count = useContext(FooterRoom);
  useLayoutEffect(() => {
    count?.((before) => before + 1);
    return () => count?.((before) => before - 1);
  }, [count]);
}
