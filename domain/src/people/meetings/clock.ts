import { normalizeDigits } from "../../foundation/text.ts";

/** A place in a recording as "01:05", or "1:02:05" from an hour on. */
export function formatClock(ms: number): string {
  const seconds = Math.floor(Math.max(0, ms) / 1000);
  const hours = Math.floor(seconds / 3600);
  const twoDigits = (part: number) => String(part).padStart(2, "0");
  const rest = `${twoDigits(Math.floor(seconds / 60) % 60)}:${twoDigits(seconds % 60)}`;
  return hours > 0 ? `${hours}:${rest}` : rest;
}

/** The milliseconds of a text such as "01:05" in any digits; minutes may go past an hour, as in "75:30". */
export function parseClock(text: string | null | undefined): number | null {
  const parts = /^(?:(\d{1,2}):)?(\d{1,3}):([0-5]\d)$/.exec(normalizeDigits(text ?? "").trim());
  if (!parts) return null;
  const [, hours = "0", minutes, seconds] = parts;
  return (Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)) * 1000;
}
