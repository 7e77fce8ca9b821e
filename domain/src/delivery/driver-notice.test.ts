import { complaints } from "../testing/complaints.ts";
import { DRIVER_NOTICE_VERSION, DriverNoticeChoiceSchema } from "./driver-notice.ts";
import { DriverNoticeReceiptSchema } from "./notice-review.ts";
import { id } from "./testing/trip.ts";

const choice = {
  noticeVersion: DRIVER_NOTICE_VERSION,
  locale: "ur",
  choice: "read",
  occurredAt: "2026-12-06T08:15:30.000+03:00",
};

test("a choice names a known notice and its moment to the millisecond", () => {
  const sent = { ...choice, clientId: id(1) };
  expect(complaints(DriverNoticeChoiceSchema, sent)).toEqual([]);
  expect(complaints(DriverNoticeChoiceSchema, { ...sent, noticeVersion: "driver-duty-2026-11-29" })).toEqual(
    [],
  );
  expect(complaints(DriverNoticeChoiceSchema, { ...sent, noticeVersion: "driver-duty-2027" })).toHaveLength(
    1,
  );
  expect(complaints(DriverNoticeChoiceSchema, { ...sent, occurredAt: "2026-12-06T08:15:30Z" })).toHaveLength(
    1,
  );
});

test("a stored choice may be of any notice and has no id", () => {
  const receipt = {
    ...choice,
    noticeVersion: "of old",
    receivedAt: null,
    holdOnly: false,
    driverName: "سالم",
    driverCode: "D1",
  };
  expect(complaints(DriverNoticeReceiptSchema, receipt)).toEqual([]);
  expect(complaints(DriverNoticeReceiptSchema, { ...receipt, clientId: id(1) })).toHaveLength(1);
});
