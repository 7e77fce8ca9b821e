/*
 * Checks where each workspace is found for a given API and web address, and which links a user's
 * roles give.
 */
import { workspaceLinks, workspaceUrl } from "./workspace-url";

const production = "https://api.velmora.example";
/**
 * Passed in place of the configured hosts, so the expected addresses don't depend on the
 * configuration.
 */
const hosts = { productionApi: production, webDomain: "velmora.example" };

// A web address that is set replaces the host but not the workspace's path: "/some/page" gives way
// to "/rep". An unusable one gives null and doesn't fall back to production.
test.each([
  ["delivery", production, "", "https://delivery.velmora.example/driver"],
  ["sales", production, "", "https://app.velmora.example/rep"],
  ["app", production, "", "https://app.velmora.example/"],
  ["dispatch", "http://10.0.2.2:4000", "", "http://10.0.2.2:3000/dispatch"],
  ["checkout", "https://elsewhere.example", "", null],
  ["sales", production, "https://web.example/some/page", "https://web.example/rep"],
  ["sales", production, "ftp://web.example", null],
  ["sales", "no address", "", null],
] as const)("%s with %s and %j is at %s", (workspace, api, web, url) => {
  expect(workspaceUrl(workspace, api, web, hosts)).toBe(url);
});

test("each workspace of the user's roles is offered once, in the order of the roles", () => {
  const links = workspaceLinks(["salesman", "owner"], (workspace) =>
    workspace === "checkout" ? null : `https://${workspace}`,
  );
  expect(links.map(({ workspace }) => workspace)).toEqual(["sales", "app", "dispatch"]);
});
