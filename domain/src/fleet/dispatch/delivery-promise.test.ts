/*
 * Pins down the promised day around the cut-off and the weekend, the naming of weeks, and the
 * messages to customers. Instants are written with an offset or in UTC, so the results don't
 * depend on the time zone of the machine.
 */
import { complaints } from "../../testing/complaints.ts";
import { DeliveryCutoffSchema, deliveryWeek, nextDeliveryDay } from "./delivery-promise.ts";
import { deliveryUpdateDrafts } from "./delivery-updates.ts";

const sunday = "2026-03-08";

// The weekend is Friday and Saturday. A late Thursday order skips Sunday and comes on Monday, but
// a late Friday order still makes Sunday, since the cut-off counts only on working days.
test.each([
  ["Sunday before the cut-off", `${sunday}T15:59:59+03:00`, "2026-03-09"],
  ["Sunday at the cut-off", `${sunday}T16:00:00+03:00`, "2026-03-10"],
  ["late on Wednesday", "2026-03-11T16:00:00+03:00", "2026-03-15"],
  ["Wednesday in UTC, Thursday in Riyadh", "2026-03-11T21:30:00Z", "2026-03-15"],
  ["Thursday before the cut-off", "2026-03-12T15:59:00+03:00", "2026-03-15"],
  ["late on Thursday", "2026-03-12T16:00:00+03:00", "2026-03-16"],
  ["late on Friday", "2026-03-13T23:00:00+03:00", "2026-03-15"],
  ["late on Saturday", "2026-03-14T23:00:00+03:00", "2026-03-15"],
])("an order of %s comes on the next working day it can make", (_, orderedAt, day) => {
  expect(nextDeliveryDay(new Date(orderedAt))).toBe(day);
});

test("a branch may have an earlier cut-off", () => {
  expect(nextDeliveryDay(new Date(`${sunday}T12:00:00+03:00`), "12:00")).toBe("2026-03-10");
  const refused = ["24:00", "9:00", "16:60"].filter(
    (cutoff) => complaints(DeliveryCutoffSchema, { branchCode: "R1", cutoff }).length > 0,
  );
  expect(refused).toHaveLength(3);
});

test("a delivery week is named by its Sunday", () => {
  // The first day is a Wednesday, three days after its Sunday in the old year; the last is a
  // Saturday, the end of its week.
  expect(["2025-01-01", sunday, "2026-03-14"].map(deliveryWeek)).toEqual(["2024-12-29", sunday, sunday]);
});

test("customers read the Riyadh day and time in their language, never a Hijri date", () => {
  const { ar, en } = deliveryUpdateDrafts(sunday, "2026-03-08T11:05:00Z");
  // The comma is optional because it depends on the locale data of the runtime.
  expect(en.booked).toMatch(/^Your Tarvo delivery is booked for Sunday,? 8 March\.$/);
  expect(en.onWay).toBe("Your Tarvo delivery is on the way. We expect to arrive around 14:05.");
  expect(ar.booked).toMatch(/^السلام عليكم، حجزنا لكم التوصيل يوم الأحد، ٨ مارس. شكراً لكم، فريق ترفو\.$/);
  expect(ar.onWay).toMatch(/حوالي الساعة ٢:٠٥\sم\. فريق ترفو\.$/);
  expect(deliveryUpdateDrafts(sunday, "").en).toEqual({ booked: en.booked, onWay: null });
});
