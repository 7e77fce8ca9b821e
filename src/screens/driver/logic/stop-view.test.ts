import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { translate, type Translate } from "../../../i18n/translate";
import { site } from "../testing/site";
import { closingRequest, isLate } from "./closing";
import { cardContacts, cardLinks, failureLabel, hasDetails, secondTry, stopNotes } from "./stop-view";

const t: Translate = (key, params) => translate("en", key, params);
const contact = (number: number, mobile: string | null) => ({
  id: id(number),
  name: `Contact ${number}`,
  role: "guard" as const,
  mobile,
  canSign: false,
});

test("the small card shows one contact and calls the first who can be called", () => {
  const contacts = [contact(11, null), contact(12, "0500000012")];
  const busy = stop(1, { contacts, receiver: null, customerMobile: "0500000001" });
  expect(cardContacts(busy, "compact")).toEqual({ listed: [contacts[0]], customer: false });
  expect(cardContacts(busy, "full")).toEqual({ listed: contacts, customer: true });
  expect(cardLinks(busy, "compact")[0]).toEqual({ icon: "call", links: ["tel:+966500000012"] });

  const alone = stop(1, { contacts: [], receiver: null, invoiceNumbers: [], customerMobile: "0500000001" });
  expect(cardContacts(alone, "compact").customer).toBe(true);
  expect(cardLinks(alone, "compact")[0]?.links).toEqual(["tel:+966500000001"]);
  expect([hasDetails(alone), hasDetails({ ...alone, status: "delivered" })]).toEqual([true, false]);
});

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
  expect(secondTry(stop(1, { replannedFrom }), t, "en")).toEqual({
    date: "1 March",
    why: t("driver.stopStatus.skipped"),
  });
  expect(secondTry(stop(1, { replannedFrom, status: "failed" }), t, "en")).toBeNull();
  expect(failureLabel(t, "moon_landing")).toBe(t("driver.failure.other"));
});

test("notes that say nothing are left out", () => {
  const noted = stop(1, { site: site({ curbNotes: " ", accessNotes: "Gate 3" }) });
  expect(stopNotes(noted, t)).toEqual([{ label: t("driver.stop.access"), text: "Gate 3" }]);
});

test("everything that closes a stop has one time, one place and one hold", () => {
  const request = closingRequest(
    {
      trip: trip(),
      stop: stop(1, { status: "en_route" }),
      body: { type: "stop.failed", tripId: id(0), stopId: id(1), reason: "refused", note: null },
      shots: [{ clientId: id(5), uri: "a.jpg", bytes: 1, capturedAt: null }],
    },
    { fix: { lat: 1, lng: 2, accuracyM: 3 }, now: 1000, holdMs: 5000, newId: () => id(7) },
  );
  const where = { lat: 1, lng: 2, accuracyM: 3 };
  expect(request.photos).toMatchObject([{ holdUntil: 6000, photo: { ...where, stage: "failure" } }]);
  expect(request.events).toMatchObject(
    ["stop.arrived", "stop.failed"].map((type) => ({
      holdUntil: 6000,
      body: { ...where, type, occurredAt: "1970-01-01T00:00:01.000Z" },
    })),
  );
});

test("a delivery is late from the day after the promised one, in Riyadh", () => {
  const promised = { promisedDate: "2026-03-02" };
  expect(isLate(promised, Date.UTC(2026, 2, 2, 20, 59))).toBe(false);
  expect(isLate(promised, Date.UTC(2026, 2, 2, 21))).toBe(true);
  expect(isLate({ promisedDate: null }, Date.UTC(2026, 2, 2))).toBe(false);
});
