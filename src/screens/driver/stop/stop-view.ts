import { type StopContact, type TripStop } from "@tarvo/domain/delivery/trips";
import {
  CONTACT_ROLES,
  LOAD_WAIVER_REASONS,
  STOP_FAILURE_REASONS,
  type StopStatus,
} from "@tarvo/domain/delivery/vocabulary";
import { type BilingualRecord } from "@tarvo/domain/foundation/names";
import { callList } from "../../../driver/handover";
import { isOpenStop } from "../../../driver/trips";
import { displayName, driverRecordName } from "../../../i18n/display";
import { type AppLocale } from "../../../i18n/locales";
import { shortDate } from "../../../i18n/short-date";
import { type Translate } from "../../../i18n/translate";
import { dotted } from "../../../i18n/written";
import { type Tone } from "../../../ui/kit";
import { telUrl } from "../../../ui/tel-url";
import { navigationUrls, whatsappUrl } from "./links";

type Word = string | null | undefined;

/** The word itself when the vocabulary has it, "other" for one from a newer server, null for none. */
function known<Known extends string>(words: readonly Known[], word: Word): Known | "other" | null {
  return word ? (words.find((one) => one === word) ?? "other") : null;
}

export function failureLabel(t: Translate, reason: Word): string {
  const word = known(STOP_FAILURE_REASONS, reason);
  return word ? t(`driver.failure.${word}`) : "";
}

export function loadWaiverLabel(t: Translate, reason: Word): string {
  const word = known(LOAD_WAIVER_REASONS, reason);
  return word ? t(`driver.loadWaiver.${word}`) : "";
}

export function roleLabel(t: Translate, role: Word): string {
  const word = known(CONTACT_ROLES, role);
  return word ? t(`driver.role.${word}`) : "";
}

const TONES: Record<StopStatus, Tone> = {
  pending: "muted",
  en_route: "primary",
  arrived: "warning",
  delivered: "success",
  failed: "danger",
  skipped: "muted",
};

export function stopTone(status: StopStatus): Tone {
  return TONES[status];
}

/** The name of the stop's site; "" if the stop has no site, or its site no name. */
export function siteName({ site }: TripStop, t: Translate, locale: AppLocale): string {
  return site ? placeName({ name: site.label, nameEn: site.nameEn }, t, locale) : "";
}

/** The site and its project; "" for a stop without either. */
export function siteTitle(stop: TripStop, t: Translate, locale: AppLocale): string {
  const { projectName: name, projectNameEn: nameEn } = stop.site ?? {};
  return dotted(siteName(stop, t, locale), placeName({ name, nameEn }, t, locale));
}

function placeName(record: BilingualRecord, t: Translate, locale: AppLocale): string {
  return displayName(driverRecordName(record, locale), (code) => t("driver.siteCode", { code }));
}

/** What dispatch wants the driver to know, the most urgent first. */
export function stopNotes({ deliveryNote, site }: TripStop, t: Translate): { label: string; text: string }[] {
  return [
    { label: t("driver.stop.note"), text: deliveryNote?.trim() },
    { label: t("driver.stop.curb"), text: site?.curbNotes?.trim() },
    { label: t("driver.stop.access"), text: site?.accessNotes?.trim() },
  ].flatMap(({ label, text }) => (text ? [{ label, text }] : []));
}

/** What became of the first try at a stop that is tried again; null for any other stop. */
export function firstTry(
  stop: TripStop,
  t: Translate,
  locale: AppLocale,
): { date: string; why: string } | null {
  const { replannedFrom } = stop;
  if (!replannedFrom || !isOpenStop(stop)) return null;
  return {
    date: shortDate(replannedFrom.date, locale),
    why: failureLabel(t, replannedFrom.failureReason) || t("driver.stopStatus.skipped"),
  };
}

/**
 * "full" is the card of the stop that the driver has opened in the list of all stops, "compact" the one on the home
 * page.
 */
export type StopCardForm = "compact" | "full";

export interface StopCardContacts {
  listed: StopContact[];
  /** Whether the customer's own number has a row as well. */
  customer: boolean;
}

export function cardContacts(stop: TripStop, form: StopCardForm): StopCardContacts {
  const everybody = callList(stop);
  const listed = form === "full" ? everybody : everybody.slice(0, 1);
  const customer = isOpenStop(stop) && Boolean(stop.customerMobile) && (form === "full" || !listed.length);
  return { listed, customer };
}

/** The number that the compact card calls: that of the first contact who has one, else the customer's. */
function cardPhone(stop: TripStop): string | null {
  return callList(stop).find(({ mobile }) => telUrl(mobile))?.mobile ?? stop.customerMobile;
}

export interface CardLinks {
  icon: "map" | "call" | "whatsapp";
  /** The links to try in turn, until the phone has an app for one. */
  links: string[];
}

/**
 * What opens from an open stop's card with one tap. The map opens from there only once the driver is on his way: until
 * then the large button opens it, since that also records the departure.
 */
export function cardLinks(stop: TripStop, form: StopCardForm): CardLinks[] {
  if (!isOpenStop(stop)) return [];
  const phone = form === "compact" ? cardPhone(stop) : null;
  const all: { icon: CardLinks["icon"]; links: (string | null)[] }[] = [
    { icon: "map", links: stop.status === "pending" ? [] : navigationUrls(stop, "android") },
    { icon: "call", links: [telUrl(phone)] },
    { icon: "whatsapp", links: [whatsappUrl(phone)] },
  ];
  return all
    .map(({ icon, links }) => ({ icon, links: links.filter((link) => link !== null) }))
    .filter(({ links }) => links.length > 0);
}

export function hasDetails(stop: TripStop): boolean {
  const { listed, customer } = cardContacts(stop, "compact");
  return stop.invoiceNumbers.length > 0 || listed.length > 0 || customer;
}
