/** The sign-in service warns of what this development server does on purpose. */
for (const level of ["info", "warn"] as const) {
  const write = console[level];
  console[level] = (...message: unknown[]) => {
    if (!String(message[0]).includes("oidc-provider ")) write(...message);
  };
}
