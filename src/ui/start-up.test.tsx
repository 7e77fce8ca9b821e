/** Where the parts of the app are handed to each other. */
const factories = {
  createRenewal: "../services/sign-in/renewal",
  createTrackingNative: "../tracking/native/create",
  createDiagnostics: "../services/diagnostics/diagnostics",
  createTracking: "../tracking/runtime/create",
  createDriverRuntimes: "../driver/shared-runtime",
  createSessionKeeper: "./session/session-keeper",
};

/** Only the platform's own build of the location module has these. */
const optional = /\.location\.\w*TarvoDuty\w+$/;

/** What is missing, has no members, or does nothing (an async function doesn't show whether it does). */
function emptyPorts(port: unknown, name: string, seen = new Set<unknown>()): string[] {
  if (
    port === undefined ||
    /=>\s*(undefined|null|Promise\.resolve\((undefined|null)?\))$|\{\s*\}$/.test(String(port))
  )
    return [name];
  if (typeof port !== "object" || port === null || port instanceof Promise || seen.has(port)) return [];
  seen.add(port);
  const members = Object.entries(port);
  if (members.length === 0) return [name];
  return members.flatMap(([member, value]) => emptyPorts(value, `${name}.${member}`, seen));
}

test("the app starts with every port in place", () => {
  const handedOver: Record<string, unknown> = {};
  for (const [name, path] of Object.entries(factories)) {
    jest.doMock(path, () => {
      const actual = jest.requireActual<Record<string, (deps: unknown) => unknown>>(path);
      const create = (deps: unknown) => actual[name]!((handedOver[name] = deps));
      return { ...actual, [name]: create };
    });
  }
  jest.requireActual("./session/auth");
  expect(Object.keys(handedOver)).toEqual(Object.keys(factories));
  expect(emptyPorts(handedOver, "app").filter((name) => !optional.test(name))).toEqual([]);
});
