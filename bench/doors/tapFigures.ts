import { sumBy } from 'es-toolkit';
import type { Figure } from '../Figure';
import { Visit } from '../lists/Visit';
import { readProbe } from '../start/Installation';
import { HastyUser } from './HastyUser';
import { isAction, MISTAKES, type Mistake, type Tap, TapJudge } from './TapJudge';

/** `TAPS=50` is a short run. With the `SEED` that an earlier run has printed, the same things happen. */
const TAPS = Number(process.env.TAPS ?? 1000);
const SEED = process.env.SEED ?? `${Date.now() % 100_000}`;

/** That many users, each on a phone and a site of their own. */
const USERS = 6;

/** Taps on everything that opens a door, arms a partition or switches a trigger, while everything goes wrong. */
export async function measureTaps(pages: string): Promise<Figure[]> {
  console.log(`${TAPS} taps with SEED=${SEED}`);
  const runs = await Promise.all(
    Array.from({ length: Math.min(USERS, TAPS) }, (_, user) => tapAlone(pages, `${SEED}/${user}`)),
  );
  const taps = runs.flat();
  const copies = sumBy(taps, ({ tap }) => Math.max(0, tap.arrivals.length - countSent(tap)));
  return Object.entries(MISTAKES).map(([mistake, name]) => ({
    name: `${name}, of ${TAPS} taps`,
    value: taps.flatMap(({ mistakes }) => mistakes).filter((made) => made === mistake).length,
    limit: 0,
    unit: '',
    beside:
      mistake === 'twice'
        ? `${sumBy(taps, ({ tap }) => countSent(tap))} actions, ${copies} copies made by the browser`
        : undefined,
  }));
}

const countSent = ({ notes }: Tap): number => notes.filter(isAction).length;

const tapAlone = (pages: string, seed: string): Promise<{ tap: Tap; mistakes: Mistake[] }[]> =>
  Visit.use(['depot'], async (visit) => {
    await visit.page.addInitScript(await readProbe('doors/taps'));
    await visit.start(`${pages}doors/page.html`);
    visit.installation.demo.pauseStreams(); // pictures would only slow everything down
    const user = new HastyUser(visit, seed);
    const judge = new TapJudge();
    const taps = [];
    for (let number = 0; number < TAPS / USERS; number++) {
      const tap = await user.tap(number);
      const mistakes = judge.judge(tap);
      if (mistakes.length > 0) console.log(`Tap ${number} of ${seed}: ${mistakes}`, JSON.stringify(tap));
      taps.push({ tap, mistakes });
    }
    return taps;
  });
