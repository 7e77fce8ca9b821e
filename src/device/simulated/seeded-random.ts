import { createHash } from "node:crypto";
import { type Random } from "../random";

/** Numbers from 0 up to 1, the same ones for the same seed. */
export function createSeededRandom(seed: number): () => number {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

export function createSimulatedRandom(random: () => number): Random {
  const digits = (count: number) =>
    Array.from({ length: count }, () => Math.floor(random() * 16).toString(16)).join("");
  return {
    uuid: () =>
      `${digits(8)}-${digits(4)}-4${digits(3)}-${"89ab"[Math.floor(random() * 4)]}${digits(3)}-${digits(12)}`,
    sha256: async (text) => createHash("sha256").update(text).digest("hex"),
  };
}
