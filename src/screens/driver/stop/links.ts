import { hasPin } from "@tarvo/domain/delivery/geometry";
import { googleMapsDirectionsUrl } from "@tarvo/domain/delivery/links";
import { type TripStop } from "@tarvo/domain/delivery/trips";
import { displayField, locality, writtenAddress } from "../../../i18n/display";
import { plainNumber, telUrl, telUrls } from "../../../ui/tel-url";

const CHAT = "https://wa.me";
const APPLE_MAPS = "https://maps.apple.com";

/** A text that consists of digits and what people write between the digits of a phone number. */
const PHONE_NUMBER = /^\+?[\d\s()-]+$/;
const CALLABLE = /^tel:\+?\d{8,15}$/;
/** Landlines, and service numbers, which are dialled without a plus. */
const LANDLINE = /^tel:(?:\+9661|\d)/;

/** A link in an address, without the words and the punctuation around it. */
const LINK = /https?:\/\/\w(?:[\w.~:/?#@!$&'*+;=%()-]|,(?![a-z]))*[\w/=]/gi;

/**
 * How links to a place begin. The host alone isn't enough, since its other pages may lead anywhere, as google.com/url
 * does.
 */
const PLACE_LINKS = [
  /^https:\/\/maps\.app\.goo\.gl\/\w/i,
  /^https:\/\/goo\.gl\/maps\/\w/i,
  /^https:\/\/(?:www\.|maps\.)?google\.(?:com|com\.sa|[a-z]{2}|co\.[a-z]{2})\/(?:maps[/?]|\?)/i,
  /^https:\/\/maps\.apple(?:\.com)?\/[\w?]/i,
];

type Text = string | null | undefined;
type Place = Pick<TripStop, "site">;

export function dispatchPhone(first: Text, second: Text): string | null {
  return oneLine(first) || oneLine(second) || null;
}

/** The link that dials dispatch in an emergency; a text that can't be a phone number is passed over. */
export function crashDispatchUrl(primary: Text, fallback: Text): string | null {
  for (const phone of [primary, fallback]) {
    const url = PHONE_NUMBER.test(plainNumber(phone)) ? telUrl(phone) : null;
    if (url && CALLABLE.test(url)) return url;
  }
  return null;
}

/** Of several numbers it takes the first that is no landline, since chats need a mobile. */
export function whatsappUrl(phone: Text): string | null {
  const urls = telUrls(phone);
  const url = urls.find((link) => !LANDLINE.test(link)) ?? urls[0];
  return url ? `${CHAT}/${url.replace(/\D/g, "")}` : null;
}

/** The address to search for, without saying anything twice. */
export function stopQuery({ site }: Place): string {
  if (!site) return "";
  const { street, buildingNo, district, city } = site.address;
  const parts = [
    writtenAddress(site.addressText) || [displayField(street), displayField(buildingNo)].join(" "),
    locality(district),
    locality(city),
  ].map(oneLine);
  return parts
    .filter((part, index) => part && !parts.slice(0, index).some((earlier) => earlier.includes(part)))
    .join(" ");
}

export function navigationUrl(stop: Place): string | null {
  const { site } = stop;
  const query = stopQuery(stop);
  const sent = site && !hasPin(site) && query.match(LINK)?.map(pageOf).find(isPlace);
  return sent || googleMapsDirectionsUrl({ lat: site?.lat, lng: site?.lng, query });
}

export function appleMapsUrl(stop: Place): string | null {
  const { site } = stop;
  if (site && hasPin(site)) {
    return `${APPLE_MAPS}/?daddr=${site.lat.toFixed(6)},${site.lng.toFixed(6)}&dirflg=d`;
  }
  const query = stopQuery(stop);
  return query ? `${APPLE_MAPS}/?q=${encodeURIComponent(query)}` : null;
}

/** The links that lead to a stop, to be tried in turn. */
export function navigationUrls(stop: Place, platform: "android" | "ios"): string[] {
  const urls = [navigationUrl(stop), platform === "ios" ? appleMapsUrl(stop) : null];
  return urls.filter((url) => url !== null);
}

/**
 * The address of the page that a link really opens, always with https: "https://host/maps/../url" opens "url", no map.
 */
function pageOf(link: string): string {
  const encrypted = link.replace(/^http:/i, "https:");
  return URL.canParse(encrypted) ? new URL(encrypted).href : "";
}

const isPlace = (link: string) => PLACE_LINKS.some((form) => form.test(link));

function oneLine(text: Text): string {
  return (text ?? "").replace(/\s+/g, " ").trim();
}
