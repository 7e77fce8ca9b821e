import { withoutDirectionMarks } from "../direction-marks.ts";
import { hasPin, type Point } from "./geometry.ts";

const GOOGLE_MAPS = "https://www.google.com/maps";

/** Opens directions to a pin, else a search for the text; null when there is neither. */
export function googleMapsDirectionsUrl(target: {
  lat?: number | null;
  lng?: number | null;
  query?: string | null;
}): string | null {
  if (hasPin(target)) {
    const destination = `${target.lat.toFixed(6)},${target.lng.toFixed(6)}`;
    return `${GOOGLE_MAPS}/dir/?api=1&destination=${destination}&travelmode=driving`;
  }
  const query = (target.query ?? "").replace(/\s+/g, " ").trim();
  return query === ""
    ? null
    : `${GOOGLE_MAPS}/search/?api=1&query=${encodeURIComponent(wholeCharacters(query))}`;
}

/** Half a character, left over where a text was cut, would make encoding throw. */
const wholeCharacters = (text: string) => text.replace(/[\uD800-\uDFFF]/gu, "\uFFFD");

const LAT = String.raw`(-?[0-9]{1,2}(?:\.[0-9]+)?)`;
const LNG = String.raw`(-?[0-9]{1,3}(?:\.[0-9]+)?)`;

/** The forms of a position in a map link, the most reliable first, or in a text that holds nothing else. */
const POSITION_FORMS = [
  // The last of several places is the one that the link opens, since an earlier search may stand in front.
  new RegExp(`(?<!\\S)\\S*!3d${LAT}!4d${LNG}`),
  new RegExp(`@${LAT},\\s*${LNG}`),
  new RegExp(`[?&](?:q|query|destination|ll|coordinate)=${LAT}(?:,|%2C)\\s*${LNG}`, "i"),
  new RegExp(`^${LAT}(?:\\s*[,،]\\s*|\\s+)${LNG}$`),
];

/** Reads a position out of a pasted map link or text. */
export function parseLatLng(text: string): Point | null {
  const pasted = withoutDirectionMarks(text).trim();
  for (const form of POSITION_FORMS) {
    const found = form.exec(pasted);
    if (!found) continue;
    const lat = Number(found[1]);
    const lng = Number(found[2]);
    const isPlace = Math.abs(lat) <= 90 && Math.abs(lng) <= 180 && (lat !== 0 || lng !== 0);
    if (isPlace) return { lat, lng };
  }
  return null;
}

/**
 * The digits to dial: Saudi mobiles with their country code, other numbers as they are. Typed text goes through
 * `normalizeDigits` first, since Arabic digits are dropped, or through `normalizeSaudiMobile` where it is a mobile.
 */
export function dialableSaudiMobile(text: string | null | undefined): string | null {
  const digits = (text ?? "").replace(/[^0-9]/g, "");
  const mobile = /^(?:966|0)?(5[0-9]{8})$/.exec(digits);
  if (mobile) return `966${mobile[1]}`;
  return digits.length >= 8 ? digits : null;
}
