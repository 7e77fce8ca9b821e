// Prints one table of how fast things are. `npm run bench outbox` measures only what has that name.
import { benchBorder } from "./border";
import { benchCapture } from "./capture";
import { benchDemand } from "./demand";
import { benchDrivingEngines } from "./driving-engines";
import { benchFleet } from "./fleet";
import { benchLedger } from "./ledger";
import { type Measure } from "./measure";
import { benchMeetings } from "./meetings";
import { benchNextUpload } from "./next-upload";
import { benchOutbox } from "./outbox";
import { benchPages } from "./pages";
import { benchQuotes } from "./quotes";

const benches: Record<string, () => Measure[] | Promise<Measure[]>> = {
  pages: benchPages,
  outbox: benchOutbox,
  capture: benchCapture,
  "next-upload": benchNextUpload,
  "driving-engines": benchDrivingEngines,
  quotes: benchQuotes,
  fleet: benchFleet,
  border: benchBorder,
  ledger: benchLedger,
  demand: benchDemand,
  meetings: benchMeetings,
};

async function main(wanted: string[]): Promise<void> {
  const rows: Record<string, object> = {};
  for (const [name, bench] of Object.entries(benches)) {
    if (wanted.length > 0 && !wanted.includes(name)) continue;
    for (const { name: what, ms, limitMs, baseline, baselineMs, holds = true } of await bench()) {
      const ok = ms <= limitMs && holds;
      const times = Number((ms / baselineMs).toFixed(2));
      rows[what] = {
        ms: round(ms),
        limit: round(limitMs),
        ok,
        times,
        "as long as": `${baseline} (${round(baselineMs)} ms)`,
      };
      if (!ok) process.exitCode = 1;
    }
  }
  console.table(rows);
}

const round = (ms: number) => Number(ms.toPrecision(3));

void main(process.argv.slice(2));
