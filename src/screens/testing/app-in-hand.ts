import { type WholeApp } from "../../core/testing/whole-app";
import { type Phone } from "../../device/phone";
import { createFaults } from "../../device/simulated/faults";
import { identity } from "../../services/sign-in/identity";
import { type PersonAtWork, type World } from "./person-at-work";

/** The app on a phone that passes from hand to hand: its process, and the screens of whoever is signed in. */
export function createAppInHand(world: World, staff: readonly PersonAtWork[]) {
  const { phone, identity: signIns } = world;
  /** Faults of the key store, by the names of its functions, and of the sign-in service ("signInService"). */
  const faults = createFaults(world.clock);
  let app: WholeApp | null = null;
  let atWork: PersonAtWork | null = null;
  let closeScreens = () => {};
  let busy: Promise<unknown> | null = null;

  function load(process: Phone): WholeApp {
    const { signInService } = faults.apply({ signInService: process.fetch });
    return world.loadApp({
      ...process,
      secureStore: faults.apply(process.secureStore),
      fetch: (input, init) =>
        String(input).includes("/oauth2/") ? signInService(input, init) : process.fetch(input, init),
    });
  }

  function show(next: WholeApp): void {
    app = next;
    atWork = null;
    busy = null;
    closeScreens = () => {};
    next.session.subscribe(() => app === next && followSession(next));
    next.session.start();
  }

  function followSession({ session }: WholeApp): void {
    const token = session.getState().session?.accessToken;
    const next = staff.find(({ person }) => token && person.sub === identity(token)) ?? null;
    if (next === atWork) return;
    closeScreens();
    atWork = next;
    closeScreens = next?.openScreens(app!) ?? (() => {});
  }

  function end(stop: () => void): void {
    app = busy = atWork = null;
    stop();
  }

  return {
    faults,
    app: () => app!,
    /** The person who is signed in; null while nobody is. */
    atWork: () => atWork,
    isOpen: () => app !== null,
    isBusy: () => busy !== null,
    isSignedOut: () => app?.session.getState().status === "signedOut",

    /** Starts the app anew, whatever it was doing. */
    restart(): void {
      phone.setActive(true);
      show(load(phone.restart()));
    },
    takeOut(): void {
      phone.setActive(true);
      if (!app) show(load(phone.restart()));
    },
    kill: () => end(phone.kill),
    reboot: () => end(phone.reboot),

    /** Does one thing at a time, and nothing while the app is closed. */
    act(deed: () => unknown): void {
      if (busy || !app) return;
      const doing = Promise.resolve()
        .then(deed)
        .catch(() => undefined)
        .finally(() => {
          if (busy === doing) busy = null;
        });
      busy = doing;
    },
    async signIn({ person }: PersonAtWork): Promise<void> {
      await app!.session.signInWithTokens(signIns.signIn(person));
    },
    signOut: () => app!.session.signOut(),
  };
}
