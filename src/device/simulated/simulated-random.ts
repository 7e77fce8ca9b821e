import { createHash } from "node:crypto";
import { type Random } from "../random";

export function createSimulatedRandom(random: () => number): Random {
  const digits = (count: number) =>
    Array.from({ length: count }, () => Math.floor(random() * 16).toString(16)).join("");
  return {
    uuid: () =>
      `${digits(8)}-${digits(4)}-4${digits(3)}-${"89ab"[Math.floor(random() * 4)]}${digits(3)}-${digits(12)}`,
    sha256: async (text) => createHash("sha256").update(text).digest("hex"),
  };
}
