import assert from "node:assert/strict";
import { accessibilityFaults } from "./accessibility";
import { type OpenApp, press, sees, signIn } from "./app";
import { play } from "./play";

/** Waits for the page with this heading, and checks that it has no accessibility faults. */
async function checkPage({ page }: OpenApp, heading: string): Promise<void> {
  await page.getByRole("heading", { name: heading, exact: true }).waitFor();
  assert.deepEqual(await accessibilityFaults(page), [], heading);
}

/** Drivers find the way out in their profile, and are asked whether they mean it. */
async function leaveAsDriver({ page }: OpenApp): Promise<void> {
  await page.getByRole("button", { name: "Profile" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Sign out" }).click();
  await page.getByRole("alert").getByRole("button", { name: "Sign out" }).click();
}

/** Nobody is asked once the phone knows that no visit is in progress, and has read the plan anew. */
async function leaveAsRepresentative(app: OpenApp): Promise<void> {
  await sees(app, "Pending sync: 0");
  await app.page.getByText(/^Saved copy/).waitFor({ state: "detached" });
  await press(app, "Sign out");
}

for (const [role, person, path, title, signOut] of [
  ["driver", "Salem Alharbi", "/deliveries", "Today's deliveries", leaveAsDriver],
  ["sales representative", "Fahad Alqahtani", "/visits", "Today", leaveAsRepresentative],
] as const) {
  play(`a ${role} signs in, stays signed in over a restart, and signs out`, async (app) => {
    const { page, context, platform } = app;
    await checkPage(app, "Sign in");
    await signIn(app, person);
    await checkPage(app, title);
    await page.getByRole("tab", { name: "My day" }).click();
    await checkPage(app, "My day");
    await page.getByRole("button", { name: "Profile" }).last().click();
    await checkPage(app, "Profile");

    await page.goto(platform.address);
    await page.waitForURL(`**${path}`);
    const logoutPage = context.waitForEvent("page");
    await signOut(app);
    await (await logoutPage).waitForEvent("close");
    await checkPage(app, "Sign in");
    await page.goto(platform.address + path);
    await checkPage(app, "Sign in");
  });
}

play(
  "the next person can sign in while the page that signs the last one out is still loading",
  async (app) => {
    const { page, context } = app;
    await context.route("**/logout?*", async (route) => {
      await page.waitForTimeout(2_000);
      await route.continue();
    });
    await signIn(app, "Fahad Alqahtani");
    const logoutPage = context.waitForEvent("page");
    await leaveAsRepresentative(app);
    await logoutPage;
    await signIn(app, "Imran Khan");
    await checkPage(app, "Today's deliveries");
  },
);

play("an owner is told that this app is for others, and may leave", async (app) => {
  await signIn(app, "Nasser Alotaibi");
  await checkPage(app, "Tarvo field app");
  await app.page.getByRole("button", { name: "More: Field app" }).click();
  await checkPage(app, "Field app");
  await app.page.getByRole("button", { name: "Close" }).click();
  await press(app, "Sign out");
  await checkPage(app, "Sign in");
});

play(
  "a driver signs in on the page that shows the app in a phone's size",
  async (app) => {
    const { page, context } = app;
    const frame = page.locator("iframe");
    assert.deepEqual(await frame.boundingBox(), { x: 0, y: 0, width: 360, height: 740 });
    await page.setViewportSize({ width: 1400, height: 900 });
    assert.deepEqual(await frame.boundingBox(), { x: 505, y: 28, width: 390, height: 844 });
    // In a low window the phone shrinks, so that its edge stays in sight.
    await page.setViewportSize({ width: 1280, height: 660 });
    assert.deepEqual(await frame.boundingBox(), { x: 445, y: 20, width: 390, height: 620 });

    const phone = frame.contentFrame();
    await signIn({ page: phone, context }, "Salem Alharbi");
    await phone.getByRole("heading", { name: "Today's deliveries" }).waitFor();
    assert.ok(await page.evaluate("simulatedPhone.truck.state()"));
  },
  { path: "/phone" },
);

play(
  "a wrong or closed address leads to where the user belongs",
  async (app) => {
    const { page, platform } = app;
    await checkPage(app, "Page not found");
    await page.getByRole("link", { name: "Home" }).click();
    await signIn(app, "Fahad Alqahtani");
    await page.waitForURL("**/visits");
    for (const closed of ["deliveries", "driver/sync", "pulse", "owner/item", "sign-in", "auth"]) {
      await page.goto(`${platform.address}/${closed}`);
      await page.waitForURL("**/visits");
    }
    await page.getByRole("tab", { name: "My day" }).click();
    await page.waitForURL("**/my-day");
    await page.goBack();
    await page.waitForURL("**/visits");
    await page.goForward();
    await page.getByRole("heading", { name: "My day" }).waitFor();
  },
  { path: "/nowhere" },
);

play("language and appearance change at once and outlast a restart", async (app) => {
  const { page } = app;
  const ground = () => page.getByRole("main").evaluate((main) => getComputedStyle(main).backgroundColor);
  await page.getByRole("button", { name: "Appearance" }).click();
  await checkPage(app, "Appearance");
  await page.getByRole("radio", { name: "Black" }).click();
  await page.getByRole("button", { name: "العربية" }).click();
  for (const restart of [false, true]) {
    if (restart) await page.reload();
    await checkPage(app, "تسجيل الدخول");
    assert.equal(await ground(), "rgb(0, 0, 0)");
    const brand = await page.getByText("ترفو", { exact: true }).boundingBox();
    assert.ok(brand!.x > 180, "the brand stands where an Arabic reader begins");
  }
});
