import { type VisitCapture } from "@tarvo/domain/sales/visits/visit-capture";
import { fireEvent, screen } from "@testing-library/react-native";
import { faults } from "../../../../standin/misbehaviour";
import { salesman } from "../../../../standin/testing/open-platform";
import { type Phone } from "../../../device/phone";
import { outboxTableSql } from "../../../services/sql/outbox";
import { isReadOut } from "../../../ui/testing/render";
import { VISIT_TABLE } from "../../../visits/visit-storage";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { TodayScreen } from "./visits";

/** The representative's phone with the visits page in front. */
async function openVisits(options?: Parameters<ReturnType<typeof createAppOnScreen>["open"]>[1]) {
  const app = createAppOnScreen(salesman);
  const { core } = await app.open(TodayScreen, options);
  await app.pass(2_000);
  // Takes the first button of that name, so a pattern such as the one for preparing a visit opens
  // the first customer in the plan. It throws if there is no such button, which makes each press a
  // check as well.
  const press = async (name: string | RegExp) => {
    fireEvent.press(screen.getAllByRole("button", { name })[0]!);
    await app.pass(2_000);
  };
  // Needs an open visit form. The outcome is filled in first because the form requires it.
  const saveVisit = async () => {
    fireEvent.changeText(screen.getByLabelText("Outcome (required)"), "Order");
    await press("No follow-up needed");
    await press("Save visit");
  };
  return { ...app, core, press, saveVisit };
}

type OpenVisits = Awaited<ReturnType<typeof openVisits>>;

/** A phone on which the visits page never gets to its storage. */
const withoutVisits = (phone: Phone): Phone => ({
  ...phone,
  // Only the script that creates the visits' table hangs, and the rest of the database works, so
  // the app itself still starts. The scripts are compared by their exact text, so the visit
  // storage has to create its table with this very SQL.
  openDatabase: async (name) => {
    const db = await phone.openDatabase(name);
    const never = new Promise<never>(() => {});
    return { ...db, script: (sql) => (sql === outboxTableSql(VISIT_TABLE) ? never : db.script(sql)) };
  },
});

/**
 * Must begin on the plan, since it opens a customer there before it starts the visit.
 */
async function startVisit({ press }: OpenVisits) {
  await press(/^Prepare visit/);
  await press("Start without location (skipped)");
}

/** The phone learns of it with its next request. */
async function endSession({ core, platform }: OpenVisits) {
  // The refresh token is revoked too, so that the phone can't quietly renew the session once the
  // platform answers that it is signed out.
  const { refreshToken } = (await core.services.secure.readTokens())!;
  await core.services.renewal.revoke(refreshToken!);
  platform.misbehave(faults.signedOut);
}

/**
 * `changed` alters the phone before the app opens, while `arrange` acts on the open page. Where
 * `says` is left out, the test demands that the question has no warning.
 */
interface Moment {
  when: string;
  /** What the question says of the visits. */
  says?: string;
  changed?: (phone: Phone) => Phone;
  arrange?(visits: OpenVisits): unknown;
}

test.each<Moment>([
  { when: "the phone's storage may still hold a visit", changed: withoutVisits },
  { when: "a visit is open", arrange: startVisit, says: "The visit in progress will be deleted." },
  {
    when: "a visit is open in an ended session, after which it goes on",
    // Has no `says`, because in an ended session the page drops the warning about the open visit,
    // and no saved visit is waiting that could give another.
    async arrange(visits) {
      await startVisit(visits);
      await endSession(visits);
      // This request is how the phone finds out that its session has ended.
      await visits.press("Sync now");
      expect(visits.core.session.getState().signInEnded).toBe(true);
    },
  },
  {
    when: "a visit waits",
    says: "Not sent yet: 1. Sent when you sign in again.",
    async arrange(visits) {
      // Only the sending of visits fails, so the saved visit stays on the phone while everything
      // else still loads.
      visits.platform.misbehave(faults.failing(), { when: ({ url }) => url.endsWith("/v1/visits") });
      await startVisit(visits);
      await visits.saveVisit();
      // Neither a saved copy nor an error is on the page, so the waiting visit alone must be what
      // raises the question.
      expect(screen.queryByText(/^Saved copy|^Could not connect/)).toBeNull();
    },
  },
  {
    when: "a customer is still being read",
    async arrange({ platform, press }) {
      // Without an answer the page is still busy when the sign-out is pressed two seconds later.
      platform.misbehave(faults.silent);
      await press(/^Prepare visit/);
    },
  },
  {
    when: "a saved copy is shown, since without a network nobody can sign in again",
    async arrange({ phone, press }) {
      phone.setOnline(false);
      await press(/^Prepare visit/);
    },
  },
  {
    when: "an error is shown",
    async arrange({ platform, press }) {
      platform.misbehave(faults.failing());
      await press(/^Prepare visit/);
    },
  },
])("a representative is asked before he signs out while $when", async ({ changed, arrange, says }) => {
  const visits = await openVisits({ changed });
  await arrange?.(visits);
  await visits.press("Sign out");
  // Still signed in after the tap, so the app has asked instead of signing out.
  expect(visits.core.session.getState().status).toBe("signedIn");
  // Looks for either warning, so that a case without `says` fails if any of the two appears.
  const warning = screen.queryByText(/will be deleted|^Not sent yet/);
  if (says) expect(warning).toHaveTextContent(says);
  else expect(warning).toBeNull();
  // Pressing this also proves that the question is open, since a missing button throws.
  await visits.press("Stay");
});

test("a representative with nothing to lose signs out by one tap", async () => {
  const { core, press } = await openVisits();
  await press("Sign out");
  expect(core.session.getState().status).toBe("signedOut");
});

test.each([/^Prepare visit/, "Refresh plan", "Sync now"])(
  "on a silent network the pressed button says that it loads: %s",
  async (name) => {
    // After 10 seconds the button must still be loading, and after 35 in all it must have given
    // up. A request timeout on this page has to lie between the two.
    const { pass, platform } = await openVisits();
    platform.misbehave(faults.silent);
    const [pressed] = screen.getAllByRole("button", { name });
    fireEvent.press(pressed!);
    await pass(10_000);
    expect(screen.getByRole("button", { name: "Loading…" })).toBeDisabled();
    await pass(25_000);
    expect(screen.queryByText("Loading…")).toBeNull();
  },
);

test("in an ended session a planned customer can be visited, and one outside the plan is said not to open", async () => {
  const visits = await openVisits();
  const { core, pass, press, saveVisit } = visits;
  await startVisit(visits);
  await saveVisit();
  // The customer just visited is next to this one, and no longer in the plan.
  await press("Prepare visit: Tool Corner Stores");
  // Comes after the preparation has loaded, because the list of nearby customers pressed next is
  // part of it.
  await endSession(visits);
  await press(/ km/);
  expect(core.session.getState().signInEnded).toBe(true);
  // The page refreshes every 30 seconds, which may be right after the tap.
  await pass(31_000);
  // A customer outside the plan has no saved copy to fall back on, so the page must report the
  // failed connection, even after a refresh in between.
  screen.getByText(/^Could not connect/);
  expect(screen.queryByText(/^Saved copy/)).toBeNull();

  await press(/^Prepare visit/);
  screen.getByText(/^Saved copy/);
  await press("Start without location (skipped)");
  await pass(31_000);
  // While a visit is being written, the refreshes in the background must put neither notice above
  // the form.
  expect(screen.queryByText(/^Saved copy|^Could not connect/)).toBeNull();
  await saveVisit();
  expect(isReadOut(screen.getByText(/^Saved on this device/))).toBe(true);
  screen.getByText("Pending sync: 1");
  screen.getByText(/^Saved copy/);
  // Nothing is sent before the next sign-in.
  expect(screen.queryByText(/^Could not connect|retry automatically/)).toBeNull();
});

test("offline, the plan says of a customer just visited that the visit waits, not that he is overdue", async () => {
  const visits = await openVisits();
  const overdue = () => screen.getAllByText(/ days overdue$/).length;
  const before = overdue();
  visits.phone.setOnline(false);
  await startVisit(visits);
  await visits.saveVisit();
  screen.getByText("Waiting to send");
  // Exactly one fewer: the visited customer was overdue, and his card now shows the waiting visit
  // in place of the overdue days.
  expect(overdue()).toBe(before - 1);
});

test("a visit after midnight, as in Ramadan, is shown under its Saudi day", async () => {
  const { platform, press } = await openVisits();
  // Riyadh is three hours ahead of UTC, so 22:30 on 9 February is 01:30 on the 10th there.
  const visit = { customerNo: "C-11046", startedAt: "2026-02-09T22:30:00Z", notes: "Open until three" };
  platform.data.sales.visits.set("at night", { salesman: salesman.sub, visit: visit as VisitCapture });
  await press("Prepare visit: Star Plumbing Workshop");
  screen.getByText("2026-02-10");
});
