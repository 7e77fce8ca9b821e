/*
 * Checks how a filled-in form becomes the capture of a visit, and when it counts as complete. The
 * tests vary one valid form, whose visit ends late in the UTC evening, when the Saudi day is
 * already the next one.
 */
import { buildCapture, emptyForm, followUpDate, isComplete } from "./visit-capture";
import { noLocation } from "./visit-location";

describe("the capture of a visit", () => {
  const arrival = {
    clientId: "0b9f7c1e-3a52-4c8e-9d57-2f6a1b3c4d5e",
    customerNo: "C-1",
    startedAt: "2026-12-17T22:00:00.000Z",
    ...noLocation("skipped"),
  };
  // Saudi time is three hours ahead, so the visit ends at 01:30 on 18 December there.
  const end = "2026-12-17T22:30:00.000Z";
  const form = { ...emptyForm, outcome: "Order", nextAction: "Call", nextActionDate: "٢٠٢٦–١٢–١٨ " };

  test("has all that was written, and reads digits and dashes of any keyboard", () => {
    const written = { outcome: "Order", deal: true, notes: "Wants more pipes", nextAction: "Call" };
    expect(buildCapture(arrival, { ...form, ...written, quotationNo: " Q-١٢ " }, end).data).toMatchObject({
      ...written,
      quotationNo: "Q-12",
      nextActionDate: "2026-12-18",
    });
    // A quotation number of mere spaces counts as none.
    expect(buildCapture(arrival, { ...form, quotationNo: "  " }, end).data?.quotationNo).toBeNull();
  });

  test("needs an outcome and a follow-up, or word that there is none", () => {
    expect(isComplete(form)).toBe(true);
    expect(isComplete({ ...form, nextActionDate: "" })).toBe(false);
    expect(isComplete({ ...emptyForm, outcome: "Order", noFollowUp: true })).toBe(true);
    expect(isComplete({ ...form, outcome: " " })).toBe(false);
  });

  test("takes no follow-up before the Saudi day of its end, and none at all where none is wanted", () => {
    // The UTC date of the end, but already the day before in Saudi Arabia, so it is refused.
    const late = { ...form, nextActionDate: "2026-12-17" };
    expect(buildCapture(arrival, late, end).success).toBe(false);
    // The same early date does no harm here, since `noFollowUp` discards it.
    expect(buildCapture(arrival, { ...late, noFollowUp: true }, end).data).toMatchObject({
      nextAction: "none",
      nextActionDate: null,
    });
    // One day after the Saudi 18th, not after the 17th of UTC.
    expect(followUpDate(1, Date.parse(end))).toBe("2026-12-19");
  });
});
