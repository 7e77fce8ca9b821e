/*
 * Plays random working days of drivers and a representative who share one phone, then compares the
 * platform's data with what the phone recorded. `playDay` draws each step from a seeded generator,
 * mixes work with network faults, full disks, killed apps and changed clocks, and adds each step
 * to `story`. In the end it lifts the troubles, lets each person finish the day, and returns the
 * complaints, of which there should be none. The ledger has to be set up before the first step,
 * since the final count of missing records rests on it.
 */
import { rm } from "node:fs/promises";
import { mulberry32 } from "@tarvo/domain/purchasing/demand/statistics";
import { faults } from "../../standin/misbehaviour";
import { people, type Person } from "../../standin/people";
import {
  choose,
  type Happening,
  microtasks,
  playDays,
  troubles,
  turns,
} from "../../standin/testing/random-day";
import { createWholeApp } from "../core/testing/whole-app";
import { createAppInHand } from "./testing/app-in-hand";
import { createDriverAtWork } from "./testing/driver-at-work";
import { type PersonAtWork, type World } from "./testing/person-at-work";
import { countPositions, keepLedger, missingRecords } from "./testing/phone-ledger";
import { createRepresentativeAtWork } from "./testing/representative-at-work";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** Plays four days. `DAYS=300 FIRST_DAY=1000 npx jest random-days` plays more, to look for further faults. */
test("whatever happens on a day, everybody's work stands in the platform's data as the phone has said", async () => {
  await playDays(4, async (seed, story) => expect(await playDay(seed, story)).toEqual([]));
}, 7_200_000);

/**
 * `repair` clears just the names in these two lists, so a call that is made to fail must stand in
 * one of them.
 */
const CALLS = ["startUpdates", "stopUpdates", "hasTripServiceNotice", "armWatchdog", "clearWatchdog", "read"];

const SIGN_IN_CALLS = ["get", "set", "delete", "signInService"];

/** Plays one day, and returns what is wrong at its end. */
async function playDay(seed: number, story: string[]): Promise<string[]> {
  // The choices of the day and of its staff draw from this one generator. An added or removed draw
  // shifts all that follow, so a seed then plays another day.
  const random = mulberry32(seed * 7919);
  // Gives whole numbers from 0 up to `limit` - 1, so `1 + below(5)` lies between 1 and 5.
  const below = (limit: number) => Math.floor(random() * limit);
  const pick = <Item>(items: readonly Item[]) => items[below(items.length)]!;
  // Pauses can last almost 10 minutes, so tokens of 20 minutes run out many times during a day.
  const world = createWholeApp({ seed, tokenLifetimeMs: 20 * MINUTE });
  const { clock, phone, platform } = world;
  const staff = createStaff(world, random);
  const hand = createAppInHand(world, staff);
  // Whoever the next sign-in is for, who may differ from the person still signed in.
  let holder = pick(staff);

  // With nobody at work this step only signs the holder in. A deed follows when work is drawn
  // again.
  const work = () => {
    hand.takeOut();
    const atWork = hand.atWork();
    if (!atWork) return hand.act(() => hand.signIn(holder));
    const [, name, happen] = choose(atWork.deeds, random);
    story.push(`  ${atWork.person.nameEn} ${name}`);
    hand.act(happen);
  };
  // Only signs out. The new holder is signed in by a later step of work.
  async function handOver(): Promise<void> {
    holder = pick(staff);
    if (hand.isOpen()) await hand.signOut();
  }
  // The deed is started but not awaited, so the restart cuts it off after as much of it as `wait`
  // lets through.
  async function killAtWork(wait: () => Promise<void>): Promise<void> {
    work();
    await wait();
    hand.restart();
  }

  // Decided once for the day, because the check for missing records must know at the end whether
  // the clock could have been changed.
  const clockIsSet = random() < 0.5;
  const ends: (() => void)[] = [];
  // `splice(0)` empties the list as it hands it over, so each trouble is ended once.
  const endTroubles = () => ends.splice(0).forEach((end) => end());
  const misbehave = () => ends.push(platform.misbehave(pick(troubles), { times: 1 + below(5) }));
  // Never refuses a trip's positions, since the phone then deletes those that wait, as it should.
  const isOpen = ({ url }: Request) => !url.endsWith("/trip-positions");
  const forbid = () => ends.push(platform.misbehave(faults.forbidden, { times: 1, when: isOpen }));
  // Forwards or backwards with equal chance. The 26 hours carry the phone into another day.
  const setClock = () => clock.setBy((random() < 0.5 ? -1 : 1) * pick([20_000, 7 * MINUTE, HOUR, 26 * HOUR]));
  const moveTrip = () => {
    const trip = pick(platform.data.trips.filter(({ status }) => status === "planned"));
    const driver = pick(platform.data.trips).driver;
    if (driver) trip.driver = driver;
  };
  // Leaves the network, the disk and the platform's troubles alone, which is why the end of the
  // day settles those separately.
  const repair = () => {
    CALLS.forEach(phone.faults.clear);
    SIGN_IN_CALLS.forEach(hand.faults.clear);
    phone.permissions.location = "granted";
    phone.location.enabled = true;
  };

  // The numbers are weights. They add up to 212, or 216 on a day when the clock may be set, so
  // nearly half of the steps are work. The network and the disk recover more often than they fail,
  // or little work would get through.
  const happenings: Happening[] = [
    [100, "work", work],
    [8, "offline", () => phone.setOnline(false)],
    [16, "online", () => phone.setOnline(true)],
    [12, "trouble", misbehave],
    [1, "forbidden", forbid],
    [4, "disk full", () => phone.setDiskFull(true)],
    [10, "disk free", () => phone.setDiskFull(false)],
    [clockIsSet ? 4 : 0, "clock set", setClock],
    [5, "put away", () => phone.setActive(false)],
    [12, "taken out", hand.takeOut],
    [4, "killed", hand.kill],
    [2, "switched off and on", hand.reboot],
    [6, "killed at work", () => killAtWork(() => microtasks(below(400)))],
    [3, "killed at work, later", () => killAtWork(() => turns(below(12)))],
    [2, "call fails", () => phone.faults.set(pick(CALLS), pick(["fail", { lateMs: 3_000 }]))],
    [2, "sign-in call fails", () => hand.faults.set(pick(SIGN_IN_CALLS), pick(["fail", { lateMs: 400 }]))],
    [2, "permission taken", () => void (phone.permissions.location = pick(["refused", "approximate"]))],
    [2, "location off", () => void (phone.location.enabled = false)],
    [6, "repaired", repair],
    [1, "dispatch gives a trip to another", moveTrip],
    [2, "sign-ins end", world.identity.endSignIns],
    [4, "signs out", () => hand.act(hand.signOut)],
    [5, "hands the phone over", () => hand.act(handOver)],
    [2, "hands the phone over in the middle of something", () => void handOver().catch(() => undefined)],
    [1, "signed in over the other", () => hand.act(() => hand.signIn((holder = pick(staff))))],
  ];

  /**
   * How many positions the phone had recorded when nobody was signed in, since then there may be no further ones; null
   * while somebody is.
   */
  let unfollowed: number | null = null;
  // Compares with the count from the previous look, and only if nobody was signed in at either.
  // Positions that went on being recorded after a sign-out would raise it.
  async function look(): Promise<void> {
    expect(hand.atWork()?.vanished(platform.data) ?? []).toEqual([]);
    const before = unfollowed;
    // False while somebody is signed in and null if the database can't be opened. In both cases
    // there is no count, and the next look has nothing to compare with.
    const db =
      hand.isSignedOut() &&
      (await hand
        .app()
        .services.getDb()
        .catch(() => null));
    unfollowed = db ? await countPositions(db) : null;
    if (before !== null && unfollowed !== null) expect(unfollowed).toBe(before);
  }

  hand.restart();
  await clock.advance(1_000);
  // Needs the running app's database, so it comes after the restart and before the first
  // happening.
  await keepLedger(await hand.app().services.getDb());
  for (let turn = 0; turn < 250; turn += 1) {
    const [, name, happen] = choose(happenings, random);
    story.push(`${new Date(clock.now()).toISOString()} ${name}`);
    await happen();
    // Of the pauses, 15% last fewer than 150 microtasks and 20% fewer than 8 turns, so that the
    // next happening strikes in the middle of something. Then 55% last up to 8 seconds and 10% up
    // to 10 minutes.
    const pause = random();
    if (pause < 0.15) await microtasks(below(150));
    else if (pause < 0.35) await turns(below(8));
    else await clock.advance(pause < 0.9 ? below(8_000) : below(10 * MINUTE));
    // Positions recorded while somebody is at work are rightful, so the old count must not be held
    // against the next look.
    if (hand.atWork()) unfollowed = null;
    // Looks only after a pause on the clock and when nothing is under way, since a half-finished
    // step may not be on the screen or in the database yet.
    if (pause >= 0.35 && !hand.isBusy()) await look();
  }

  // The troubles end before anything is judged, so that what still waits on the phone can be sent.
  phone.setOnline(true);
  phone.setDiskFull(false);
  repair();
  endTroubles();
  phone.truck.stopDead();
  const complaints: string[] = [];
  // Each person signs in again, since work may be waiting from before the phone changed hands. The
  // sign-out comes first because somebody else may still be signed in.
  for (const one of staff) {
    hand.restart();
    await clock.advance(MINUTE);
    await world.until(hand.signOut());
    await world.until(hand.signIn(one));
    await clock.advance(2 * MINUTE);
    await one.finishDay();
    complaints.push(...one.complaints(platform.data).map((text) => `${one.person.nameEn}: ${text}`));
  }
  // Read before the phone is killed and its folder deleted.
  const db = await hand.app().services.getDb();
  complaints.push(...(await missingRecords(db, platform.data, { clockWasSet: clockIsSet })));
  phone.kill();
  await rm(phone.folder, { recursive: true });
  return complaints;
}

function createStaff(world: World, random: () => number): PersonAtWork[] {
  // The name must be in `people`. Otherwise this gives undefined despite its type.
  const named = (name: string): Person => people.find(({ nameEn }) => nameEn === name)!;
  const everybody = [
    createDriverAtWork(world, named("Salem Alharbi"), random),
    createDriverAtWork(world, named("Imran Khan"), random),
    createRepresentativeAtWork(world, named("Fahad Alqahtani"), random),
  ];
  // An index of 3 finds nobody, so on one day in four all three are at work, and on the others one
  // of them is missing.
  const missing = everybody[Math.floor(random() * 4)];
  return everybody.filter((person) => person !== missing);
}
