/*
 * Renders the stop card on its own and checks what a driver would read or press. Two concerns run
 * through the tests: opened details belong to one stop, and mixed Arabic and Latin text keeps its
 * order. Expected strings spell out invisible Unicode direction marks, because a wrong mark
 * changes the display without changing a visible character.
 */
import { id, stop } from "@tarvo/domain/delivery/testing/trip";
import { fireEvent, screen } from "@testing-library/react-native";
import { doubleTapTime, renderForDriver } from "../../../ui/testing/render";
import { StopCard } from "./stop-card";

const guard = { id: id(11), name: "Guard", role: "guard", mobile: "0500000011", canSign: false } as const;
const openLinks = jest.fn(async () => true);
const cardOf = (number: number) => (
  <StopCard
    stop={stop(number, { contacts: [guard], customerMobile: "0500000001" })}
    position={number}
    total={2}
    openLinks={openLinks}
  />
);

test("details opened for one stop don't stay open for the next", async () => {
  const { update } = await renderForDriver(cardOf(1));
  fireEvent.press(screen.getByRole("button", { name: "Show stop details", expanded: false }));
  await doubleTapTime();
  fireEvent.press(screen.getByRole("button", { name: "Call: Guard" }));
  expect(openLinks).toHaveBeenCalledWith(["tel:+966500000011"]);
  // Redraws the same mounted card with another stop, so its state survives; a fresh render would
  // start closed and prove nothing.
  update(cardOf(2));
  // A getBy query throws when nothing matches, so this line is a check by itself.
  screen.getByRole("button", { name: "Show stop details", expanded: false });
  expect(screen.queryByText("Guard")).toBeNull();
});

test("a stop that can't be found on a map says so", async () => {
  await renderForDriver(cardOf(1));
  screen.getByText(/^No map pin or address/);
});

test.each([
  ["a customer's code", { customerName: "SNFM-014 SAFA AL-NAKHEEL" }, "\u200e\u2068SNFM-014 SAFA AL-NAKHEEL"],
  [
    "each of two phone numbers",
    { customerMobile: "0520667123 ابو ريان - 0520667124 الحارس" },
    "\u200f\u2068\u20660520667123\u2069 ابو ريان - \u20660520667124\u2069 الحارس",
  ],
])("in Arabic, %s stays beside its name", async (_what, changes, shown) => {
  await renderForDriver(<StopCard full stop={stop(1, changes)} position={1} total={1} />, { locale: "ar" });
  // Several matches are fine, since a full card can show the customer's name in the heading and in
  // the customer's row.
  expect(screen.getAllByText(shown)).not.toEqual([]);
});

test("a number stays beside its words, in whatever language dispatch writes", async () => {
  const noted = stop(1, { deliveryNote: "12mm حديد 1.5 طن\n2 pallets" });
  await renderForDriver(<StopCard stop={noted} position={1} total={1} />);
  expect(screen.getByText(/^\u200f\u2067\u206612mm/)).toHaveStyle({ writingDirection: "rtl" });
  fireEvent.press(screen.getByRole("button", { name: "More: Stop notes" }));
  screen.getByText("\u200f\u2067\u206612mm\u2069 حديد \u20661.5\u2069 طن");
  screen.getByText("\u200e\u20682 pallets");
});
