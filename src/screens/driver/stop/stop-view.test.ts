/*
 * Checks the rules that decide what a stop's card offers and says, without drawing anything. Each
 * test builds a stop with just the fields that matter and compares plain results. Expected labels
 * mostly come from the same translator, so rewording a translation doesn't break them.
 */
import { id, stop } from "@tarvo/domain/delivery/testing/trip";
import { translate, type Translate } from "../../../i18n/translate";
import { dotted } from "../../../i18n/written";
import { site } from "../testing/site";
import {
  cardContacts,
  cardLinks,
  failureLabel,
  hasDetails,
  firstTry,
  siteName,
  siteTitle,
  stopNotes,
} from "./stop-view";

const t: Translate = (key, params) => translate("en", key, params);
const contact = (number: number, mobile: string | null) => ({
  id: id(number),
  name: `Contact ${number}`,
  role: "guard" as const,
  mobile,
  canSign: false,
});

test("the small card shows one contact and calls the first who can be called", () => {
  // The first contact's text is no phone number, so the card lists him but calls the second.
  const contacts = [contact(11, "لا يوجد"), contact(12, "0500000012")];
  const busy = stop(1, { contacts, receiver: null, customerMobile: "0500000001" });
  expect(cardContacts(busy, "compact")).toEqual({ listed: [contacts[0]], customer: false });
  expect(cardContacts(busy, "full")).toEqual({ listed: contacts, customer: true });
  expect(cardLinks(busy, "compact")[0]).toEqual({ icon: "call", links: ["tel:+966500000012"] });

  const alone = stop(1, { contacts: [], receiver: null, invoiceNumbers: [], customerMobile: "0500000001" });
  expect(cardContacts(alone, "compact").customer).toBe(true);
  expect(cardLinks(alone, "compact")[0]?.links).toEqual(["tel:+966500000001"]);
  // Delivery closes the customer's row, and without invoices or contacts nothing is left to open.
  expect([hasDetails(alone), hasDetails({ ...alone, status: "delivered" })]).toEqual([true, false]);
});

// The columns are the status, the full card's icons and the compact card's. The map is missing
// while pending although the stop has a pin.
test.each([
  ["pending", [], ["call", "whatsapp"]],
  ["en_route", ["map"], ["map", "call", "whatsapp"]],
  ["arrived", ["map"], ["map", "call", "whatsapp"]],
  ["delivered", [], []],
] as const)(
  "from the card of a stop that is %s, the driver opens what helps him there",
  (status, full, compact) => {
    const pinned = stop(1, { status, customerMobile: "0500000001", site: site({ lat: 24.7, lng: 46.7 }) });
    expect(cardLinks(pinned, "full").map(({ icon }) => icon)).toEqual(full);
    expect(cardLinks(pinned, "compact").map(({ icon }) => icon)).toEqual(compact);
  },
);

test("a second try tells of the first, also when that was skipped", () => {
  const replannedFrom = {
    stopId: id(9),
    date: "2026-03-01",
    status: "skipped" as const,
    failureReason: null,
    tripCancelled: false,
  };
  // With no failure reason the label is empty, so `why` falls back to the word for skipped.
  expect(firstTry(stop(1, { replannedFrom }), t, "en")).toEqual({
    date: "1 March",
    why: t("driver.stopStatus.skipped"),
  });
  expect(firstTry(stop(1, { replannedFrom, status: "failed" }), t, "en")).toBeNull();
  // A reason outside the vocabulary still gets a readable label.
  expect(failureLabel(t, "moon_landing")).toBe(t("driver.failure.other"));
});

// A bare number is worded as a site code, zero counts as no name, and other text stays as it is.
test.each([
  ["123", "Site 123"],
  ["0", ""],
  ["Gate 3", "Gate 3"],
])("a site called %s reads %s, beside its project", (label, name) => {
  const placed = stop(1, { site: site({ label, nameEn: null, projectName: "Olaya Towers" }) });
  expect(siteName(placed, t, "en")).toBe(name);
  expect(siteTitle(placed, t, "en")).toBe(dotted(name, "Olaya Towers"));
});

test("notes that say nothing are left out", () => {
  // The blank curb note is trimmed to nothing and dropped together with its label.
  const noted = stop(1, { site: site({ curbNotes: " ", accessNotes: "Gate 3" }) });
  expect(stopNotes(noted, t)).toEqual([{ label: t("driver.stop.access"), text: "Gate 3" }]);
});
