interface Timed {
  timestamp: number;
}

/** Batches after which a lead is forgotten: somebody may have set the phone's clock right. */
const REMEMBERED = 20;

/**
 * Fixes carry the satellites' time. On a phone whose clock is slow they would all come from the future and be
 * thrown away, so they are moved back by what the satellites are ahead. A batch that arrives late makes that
 * lead look smaller, so the largest of the latest batches counts for all. With a lead of its own for each batch,
 * two fixes would move apart or together, and the speed between them would be wrong.
 *
 * On a phone whose clock is fast all fixes look late, and no impact would meet the speed before it. How late they
 * really are nobody can tell, so they are moved forward only as far as the server's clock is behind the phone's, too.
 */
export function createFixTimes(now: () => number, serverOffset: () => number) {
  const leads: number[] = [];
  return <Fix extends Timed>(fixes: readonly Fix[]): Fix[] => {
    leads.push(Math.max(...fixes.map(({ timestamp }) => timestamp)) - now());
    if (leads.length > REMEMBERED) leads.shift();
    const lead = Math.max(...leads, Math.min(0, serverOffset()));
    return fixes.map((fix) => ({ ...fix, timestamp: fix.timestamp - lead }));
  };
}
