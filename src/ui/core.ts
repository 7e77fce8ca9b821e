import { createContext, useContext } from "react";
import { type Core } from "../core/create";

export const CoreContext = createContext<Core | null>(null);

/** The app below its screens: the phone, and all that keeps, sends and follows the work. Always the same object. */
export function useCore(): Core {
  const core = useContext(CoreContext);
  if (!core) throw new Error("useCore must be used inside <CoreContext.Provider>");
  return core;
}
