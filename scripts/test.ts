// Runs every check, as many side by side as the machine allows, and tells what failed first.
import { spawn } from "node:child_process";
import { availableParallelism } from "node:os";
import { SKIPPED } from "./skipped";

interface Check {
  name: string;
  /** The names of the checks that must have passed before this one starts. */
  after?: string[];
  /** How many processors it keeps busy. */
  weight: number;
}

/** Each is an npm script and can be run alone: `npm run lint`. */
const checks: Check[] = [
  { name: "build:web", weight: 4 },
  { name: "unit", weight: 4 },
  { name: "browser", after: ["build:web"], weight: 4 },
  { name: "build:android", after: ["build:web"], weight: 4 },
  { name: "lint", weight: 2 },
  { name: "kotlin", weight: 2 },
  { name: "types", weight: 1 },
  { name: "manifest", weight: 1 },
  { name: "domain", weight: 1 },
  { name: "format", weight: 1 },
];

/** With this setting, a check that the machine lacks something for fails. */
const skipped = process.env.NO_SKIPPED_CHECKS ? "failed" : "skipped";

interface Result {
  name: string;
  state: "passed" | "failed" | "skipped";
  seconds: number;
  output: string;
}

const run = ({ name }: Check) =>
  new Promise<Result>((resolve) => {
    const started = Date.now();
    const child = spawn("npm", ["run", "--silent", name], { env: { ...process.env, FORCE_COLOR: "0" } });
    let output = "";
    child.stdout.on("data", (text) => (output += text));
    child.stderr.on("data", (text) => (output += text));
    child.on("close", (status) => {
      const state = status === 0 ? "passed" : status === SKIPPED ? skipped : "failed";
      resolve({ name, state, seconds: (Date.now() - started) / 1000, output });
    });
  });

async function runAll(): Promise<Result[]> {
  const results: Result[] = [];
  const waiting = [...checks];
  const running = new Map<string, Promise<void>>();
  let free = availableParallelism();
  const done = (name: string) => results.find((result) => result.name === name);

  while (waiting.length > 0 || running.size > 0) {
    const ready = waiting.find(
      (check) => (check.weight <= free || running.size === 0) && (check.after ?? []).every(done),
    );
    if (!ready) {
      await Promise.race(running.values());
      continue;
    }
    waiting.splice(waiting.indexOf(ready), 1);
    const broken = ready.after?.find((name) => done(name)?.state !== "passed");
    if (broken) {
      results.push({ name: ready.name, state: "skipped", seconds: 0, output: `${broken} did not pass` });
      continue;
    }
    free -= ready.weight;
    const finished = run(ready).then((result) => {
      results.push(result);
      free += ready.weight;
      running.delete(ready.name);
      console.log(`${result.state.padEnd(8)}${result.name} (${result.seconds.toFixed(0)} s)`);
    });
    running.set(ready.name, finished);
  }
  return results;
}

runAll().then((results) => {
  const others = results.filter(({ state }) => state !== "passed");
  const failed = others.filter(({ state }) => state === "failed");
  const count = (state: Result["state"]) => results.filter((result) => result.state === state).length;
  for (const { name, output } of others) console.log(`\n── ${name} ──\n${output.trim().slice(-12_000)}`);
  if (failed.length > 0) console.log(`\nFailed: ${failed.map(({ name }) => `npm run ${name}`).join(", ")}`);
  console.log(`\n${count("passed")} passed, ${count("failed")} failed, ${count("skipped")} skipped`);
  process.exitCode = failed.length > 0 ? 1 : 0;
}, console.error);
