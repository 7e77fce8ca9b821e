import { fireEvent, screen } from "@testing-library/react-native";
import { doubleTapTime, renderForDriver } from "../testing/render";
import { BottomSheet } from "./bottom-sheet";
import { Button } from "./button";
import { TapShield } from "./tap-shield";

test("what has just appeared or changed takes no press that was meant for something else", async () => {
  const pressed: string[] = [];
  const press = (title: string) => fireEvent.press(screen.getByText(title));
  const question = (title: string) => (
    <TapShield topic={title}>
      <Button title={title} onPress={() => pressed.push(title)} />
    </TapShield>
  );
  const { update } = await renderForDriver(question("OK"));
  press("OK");
  await doubleTapTime();
  press("OK");
  update(question("Help"));
  press("Help");
  expect(pressed).toEqual(["OK"]);

  const agree = <Button title="Agree" onPress={() => pressed.push("Agree")} />;
  update(<BottomSheet visible title="Terms" onClose={() => undefined} footer={agree} />);
  press("Agree");
  expect(pressed).toEqual(["OK"]);
  await doubleTapTime();
  press("Agree");
  expect(pressed).toEqual(["OK", "Agree"]);
});
