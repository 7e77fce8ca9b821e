/** The sign-in service warns of what this development server does on purpose. */
const warn = console.warn;
console.warn = (...message: unknown[]) => {
  if (!String(message[0]).includes("oidc-provider WARNING")) warn(...message);
};
