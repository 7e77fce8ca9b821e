/*
 * Checks how the platform judges the records of a driver's shift, by sending batches through the
 * signed-in client and reading the receipts. Both tests use one duty id and a fixed day, and each
 * opens a platform of its own, so no shift carries over between them. The order of sending
 * matters: a shift has to be started before its other records can be settled.
 */
import { type DriverDutyBatch, type DutyPosition, type DutyTransition } from "@tarvo/domain/delivery/duty";
import { dutyPosition } from "@tarvo/domain/delivery/testing/duty";
import { DutyHeldError } from "../src/services/platform/driver-api";
import { namedId } from "./named-id";
import { imran, openPlatform, salem } from "./testing/open-platform";

const dutyId = namedId("duty");
const at = (time: string) => `2026-03-02T${time}.000+03:00`;
const turn = (kind: DutyTransition["kind"], time: string): DutyTransition => ({
  clientId: namedId(kind, time),
  recordedAt: at(time),
  kind,
  tripId: null,
});
const position = (time: string, changes: Partial<DutyPosition> = {}) =>
  dutyPosition({ clientId: namedId("position", time), recordedAt: at(time), speedKmh: 40, ...changes });
const batch = (transitions: DutyTransition[], positions: DutyPosition[] = []): DriverDutyBatch => ({
  dutyId,
  startedAt: at("07:00:00"),
  transitions,
  positions,
});

test("each record of a shift is kept, settled with a reason, or asked for again", async () => {
  const { platform, signIn } = openPlatform();
  const [trip] = await signIn(salem)
    .trips("2026-03-02")
    .then(({ trips }) => trips);
  // Only 07:01:00 is stored. 07:00:30 comes before tracking goes on at 07:00:40, 07:01:05 follows
  // the stored sample by just five seconds, and 07:06:00 comes after tracking went off.
  const positions = [
    position("07:00:30"),
    position("07:01:00"),
    position("07:01:05"),
    position("07:01:30", { tripId: trip!.id }),
    position("07:02:00", { tripId: namedId("another trip") }),
    position("07:06:00"),
    position("08:30:00"),
  ];
  const sent = batch(
    [turn("start", "07:00:00"), turn("tracking_on", "07:00:40"), turn("tracking_off", "07:05:00")],
    positions,
  );
  const receipt = await signIn(salem).postDuty(sent);
  expect(receipt.discarded?.map(({ reason }) => reason)).toEqual([
    "tracking_off",
    "cadence",
    "trip_mismatch",
    "tracking_off",
    "future",
  ]);
  // The trip exists but has not departed, so its position is held, while the unknown trip's
  // position is discarded for good.
  expect(receipt.held).toEqual([positions[3]!.clientId]);
  expect(receipt.stored).toEqual({ transitions: 3, positions: 1 });

  const again = await signIn(salem).postDuty(sent);
  // The verdicts stay the same on a second sending; only the counts of newly stored records drop
  // to zero.
  expect(again).toEqual({ ...receipt, stored: { transitions: 0, positions: 0 } });
  expect(platform.data.duties.get(dutyId)?.positions).toEqual([positions[1]]);
  expect((await signIn(imran).postDuty(batch([], [position("07:03:00")]))).dropped).toEqual({
    not_driver: 1,
  });
});

test("a shift that nobody has started yet is held as a whole", async () => {
  const api = openPlatform().signIn(salem);
  const early = batch([turn("tracking_on", "07:00:00")], [position("07:01:00")]);
  await expect(api.postDuty(early)).rejects.toThrow(DutyHeldError);
  await api.postDuty(batch([turn("start", "07:00:00"), turn("end", "07:30:00")]));
  // The shift has ended by now, but both early records lie between 07:00 and 07:30, so coming late
  // does not count against them.
  expect((await api.postDuty(early)).held).toEqual([]);
  expect((await api.postDuty(batch([], [position("07:31:00")]))).dropped).toEqual({ outside_shift: 1 });
});
