import { createScreenHold } from "./screen-hold";

test("the screen stays on for one screen while another comes and goes", async () => {
  const phone = { isOn: false, works: true };
  const keep = createScreenHold(async (on) => {
    if (phone.works) phone.isOn = on;
    return phone.works;
  });
  const [today, trip] = [{}, {}];
  phone.works = false;
  expect(await keep(trip, true)).toBe(false);
  phone.works = true;
  expect(await keep(today, true)).toBe(true);
  await keep(trip, false);
  expect(phone.isOn).toBe(true);
  await keep(today, false);
  expect(phone.isOn).toBe(false);
});
