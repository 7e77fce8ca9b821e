import { createContext, type Dispatch, type SetStateAction, useContext, useLayoutEffect } from "react";

/** Counts what needs the whole footer; there is none around what stands elsewhere. */
export const FooterRoom = createContext<Dispatch<SetStateAction<number>> | null>(null);

/** A question or a countdown in a footer gets the room of the page above, for as long as it is there. */
export function useFooterRoom(): void {
  const count = useContext(FooterRoom);
  useLayoutEffect(() => {
    count?.((before) => before + 1);
    return () => count?.((before) => before - 1);
  }, [count]);
}
