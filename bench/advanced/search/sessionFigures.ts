import type { Figure } from '../../Figure';
import { ClientSite } from '../ClientSite';
import { SessionWalk } from './SessionWalk';

/** `STEPS=60` is a short run. With the `SEED` that an earlier run has printed, the steps are the same. */
const STEPS = Number(process.env.STEPS ?? 300);
const SEED = process.env.SEED ?? `${Date.now() % 100_000}`;

/** How many steps lie between two log-outs or two pages. */
const ROUND = 30;

/** How many lie between two rests. None comes right before a log-out, which finds things as they are. */
const REST = 7;

/** What random searches leave open on the web service, with a log-in and without. */
export const measureSearchSessions = (folder: string): Promise<Figure[]> =>
  ClientSite.use(folder, { recorders: ['depot', 'northGate'] }, async (site) => {
    console.log(`${STEPS} steps of a search with SEED=${SEED}`);
    let failures = 0;
    let [ended, repeated] = [0, 0];
    for (let first = 0; first < STEPS; first += ROUND) {
      const walk = await SessionWalk.start(site, SEED);
      for (let step = first; step < first + ROUND; step++) {
        await walk.step(step);
        if ((step - first) % REST === REST - 1) await walk.rest(`step ${step}`, 1);
      }
      const isLoggingOut = (first / ROUND) % 2 === 0;
      await (isLoggingOut ? walk.logOut() : walk.leave());
      await walk.rest(`the ${isLoggingOut ? 'log-out' : 'page'} that follows step ${first + ROUND - 1}`, 0);
      failures += walk.failures;
      const ends = await walk.end();
      ended += ends.ended;
      repeated += ends.repeated;
    }
    const figure = (name: string, value: number): Figure => ({ name, value, limit: 0, unit: '' });
    return [
      figure(`rests, in ${STEPS} random steps of a search, with a session too many`, failures),
      figure(`sessions, of ${ended}, that were ended twice`, repeated),
    ];
  });
