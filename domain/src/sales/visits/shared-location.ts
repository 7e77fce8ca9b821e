import { type Point } from "../../delivery/geometry.ts";
import { parseLatLng } from "../../delivery/links.ts";
import { withoutDirectionMarks } from "../../direction-marks.ts";
import { normalizeDigits } from "../../foundation/text.ts";
import { isSaudiLocation } from "./border.ts";

/** Whole host names: with anything more before or behind it, a name is another host. */
const HOSTS = {
  chat: /^(?:wa\.me|api\.whatsapp\.com|web\.whatsapp\.com)$/,
  chatMap: /^maps\.whatsapp\.com$/,
  map: /^(?:(?:maps\.|www\.)?google\.(?:com|com\.sa|[a-z]{2}|co\.[a-z]{2})|maps\.apple\.com)$/,
  shortMap: /^maps\.app\.goo\.gl$/,
  /** Shortens links of all kinds. */
  short: /^goo\.gl$/,
};

/** The position in a message or link that somebody shared; null when it has none in Saudi Arabia. */
export function parseSharedLocation(text: string): Point | null {
  const point = positionIn(text);
  return point && isSaudiLocation(point) ? point : null;
}

/** The short map link in a text, which only the network can turn into a position. */
export function shortMapLink(text: string): string | null {
  const first = firstLink(text);
  const carried = first && HOSTS.chat.test(first.hostname) && first.searchParams.get("text");
  const link = carried ? firstLink(carried) : first;
  if (link?.protocol !== "https:" || !isPlain(link)) return null;
  const isMapLink =
    (HOSTS.shortMap.test(link.hostname) && /^\/[\w-]+\/?$/.test(link.pathname)) ||
    (HOSTS.short.test(link.hostname) && /^\/maps\/[\w-]+\/?$/.test(link.pathname));
  return isMapLink ? link.origin + link.pathname : null;
}

function firstLink(text: string): URL | null {
  const run = /https?:\/\/[^\s<>]+/i.exec(withoutDirectionMarks(text));
  return run && URL.canParse(run[0]) ? new URL(run[0]) : null;
}

const isPlain = ({ username, password, port }: URL) => !username && !password && !port;

function positionIn(text: string, isNested = false): Point | null {
  const link = firstLink(text);
  if (!link) return typedPosition(normalizeDigits(withoutDirectionMarks(text).trim()));
  if (!isPlain(link)) return null;
  if (HOSTS.chat.test(link.hostname) || HOSTS.chatMap.test(link.hostname)) {
    const message = link.searchParams.get("text");
    return message && !isNested ? positionIn(message, true) : chatPosition(link);
  }
  return HOSTS.map.test(link.hostname) ? mapPosition(link) : null;
}

function typedPosition(text: string): Point | null {
  // In a "geo:" link the marked place is in `q`. The position in front may be 0,0, so it counts only without a `q`.
  if (/^geo:/i.test(text)) return parseLatLng(text) ?? parseLatLng(text.slice("geo:".length).split("?")[0]!);
  if (/^whatsapp:\/\/location\?/i.test(text)) {
    const query = new URLSearchParams(text.slice(text.indexOf("?") + 1));
    return parseLatLng(`${query.get("latitude") ?? ""},${query.get("longitude") ?? ""}`);
  }
  return /^[+\-\d.,،\s]*$/.test(text) ? parseLatLng(text) : null;
}

function chatPosition({ searchParams, href }: URL): Point | null {
  const lat = searchParams.get("latitude") ?? searchParams.get("lat");
  const lng = searchParams.get("longitude") ?? searchParams.get("lng");
  return parseLatLng(lat === null || lng === null ? href : `${lat},${lng}`);
}

/** In links to a route or a search "@" is the middle of the map. */
const ROUTE_OR_SEARCH = /^\/maps\/(?:dir|search)\//;
/**
 * A place sent by chat opens as a search, too, but always with this zoom and a language (`hl`). In such a link "@" is
 * the place itself.
 */
const SENT_PLACE = /^\/maps\/search\/.*\/@([^/]*),17z$/;

function mapPosition(link: URL): Point | null {
  try {
    const path = decodeURIComponent(link.pathname);
    const whole = decodeURIComponent(link.href);
    const named = ROUTE_OR_SEARCH.test(path) ? whole.replace(/\/@[^/?#]*/, "") : whole;
    // The place that was asked for (`q`) comes first, since "ll" may only tell which part of the map is shown.
    const asked = `?q=${link.searchParams.get("q") ?? ""}`;
    const sent = link.searchParams.has("hl") ? SENT_PLACE.exec(path)?.[1] : null;
    return (
      parseLatLng(`${asked} ${named}`) ??
      parseLatLng(lastPlace(path).replaceAll("+", " ")) ??
      parseLatLng(sent ?? "")
    );
  } catch {
    // A malformed escape.
    return null;
  }
}

/** The last stop of a route, or what was searched: an earlier stop is only where the route starts. */
const lastPlace = (path: string): string =>
  /(?<=\/)([^/]*)\/(?:@|data=)/.exec(path)?.[1] ?? path.split("/").findLast(Boolean) ?? "";
