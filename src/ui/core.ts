import { createContext, useContext } from "react";
import { type Core } from "../core/create";

export const CoreContext = createContext<Core | null>(null);

/** What the screens stand on: the phone, and all that keeps, sends and follows the work. It never changes. */
export function useCore(): Core {
  const core = useContext(CoreContext);
  if (!core) throw new Error("useCore must be used inside <CoreContext.Provider>");
  return core;
}
