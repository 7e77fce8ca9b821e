import assert from "node:assert/strict";
import { TERMS_VERSION } from "../src/screens/employee/terms/policy-text";
import { faults } from "../standin/misbehaviour";
import { type OpenApp, press, sees, seesAtOnce, signIn } from "./app";
import { forgive, play } from "./play";

play("a task goes from its acknowledgement over its steps to the submitted result", async (app) => {
  const { page, platform } = app;
  // This is the platform's own record, not a snapshot: the same object is open here and has to
  // read done at the end.
  const task = platform.data.work.tasks.find(({ steps, status }) => status === "open" && steps.length === 3);
  assert.ok(task);
  await signIn(app, "Fahad Alqahtani");
  await page.getByRole("tab", { name: "My day" }).click();
  await press(app, `Details: ${task.title}`);
  await press(app, "Acknowledge");
  await sees(app, "Update confirmed");
  await page.getByLabel("Reply or result").fill("All three have it.");
  // The reply is already filled in, so it is the unticked steps that hold the button back.
  assert.ok(await page.getByRole("button", { name: "Submit work" }).isDisabled());
  for (const [index] of task.steps.entries()) {
    await page.getByRole("checkbox", { checked: false }).first().click();
    // With index 1 this waits until two boxes are ticked. Without it, the next round could find
    // the box just clicked still unticked and click it again.
    await page.getByRole("checkbox", { checked: true }).nth(index).waitFor();
  }
  // Only one request fails, so the second press can succeed with the text still in the field.
  platform.misbehave(faults.failing(), { times: 1 });
  await press(app, "Submit work");
  await seesAtOnce(app, "Not confirmed · refresh, then retry");
  forgive(app, "status of 500");
  await press(app, "Submit work");
  await sees(app, "Submitted · awaiting manager check");
  await page.getByText("All three have it.").waitFor();
  assert.equal(await page.getByLabel("Reply or result").inputValue(), "");
  assert.equal(task.status, "done");
  // Two presses, one message: the failed attempt must leave none behind.
  assert.deepEqual(
    task.messages.map(({ text }) => text),
    ["All three have it."],
  );
});

play(
  "terms in force stand before the app until they are accepted, also on days without a network",
  async (app) => {
    const { page, context, platform } = app;
    await enforceTerms(app);
    await signIn(app, "Fahad Alqahtani");
    await press(app, "I agree to the workplace terms");
    await sees(app, "Workplace terms accepted");
    await press(app, "Allow workflow measurement");
    await sees(app, "Saved");
    await press(app, "Continue to work");
    await page.getByRole("heading", { name: "Today", exact: true }).waitFor();
    const [status] = platform.data.acceptances.values();
    assert.ok(status?.acceptedAt);
    assert.deepEqual([status.workflowMetrics, status.pilotFeedback], [true, false]);

    // Only calls to the platform are cut; the page and its scripts still load.
    await context.route("**/v1/**", (route) => route.abort());
    await page.reload();
    await page.getByRole("heading", { name: "Today", exact: true }).waitFor();
    forgive(app, "ERR_FAILED");
  },
);

play("terms that can't be confirmed show the way on, which stands at their end", async (app) => {
  // Unlike a fault with a count, this one lasts until stop() is called.
  const stop = app.platform.misbehave(faults.failing(), { when: ({ url }) => url.includes("/v1/me/policy") });
  await enforceTerms(app);
  await signIn(app, "Fahad Alqahtani");
  await seesAtOnce(app, "Try again");
  await press(app, "Decline and sign out");
  await press(app, "Stay");
  stop();
  await press(app, "Try again");
  await press(app, "I agree to the workplace terms");
  await sees(app, "Workplace terms accepted");
  forgive(app, "status of 500");
});

/** Has the browser run the build as it is made when EXPO_PUBLIC_TERMS_VERSION names the terms that it carries. */
async function enforceTerms({ page, context }: OpenApp): Promise<void> {
  // The group keeps all but the null: for a version "X", `"X",a=null` becomes `"X",a="X"`.
  const setting = new RegExp(`("${TERMS_VERSION}",\\w+=)null`);
  await context.route("**/_expo/static/js/web/index-*.js", async (route) => {
    const response = await route.fetch();
    const script = await response.text();
    // If the script's form changes, replace would quietly alter nothing, so the test ends here
    // instead.
    assert.match(script, setting);
    await route.fulfill({ response, body: script.replace(setting, `$1"${TERMS_VERSION}"`) });
  });
  // The route catches only later requests, so the script has to be loaded again.
  await page.reload();
}
