import { setTimeout as sleep } from 'node:timers/promises';
import type { Case } from './Case';
import type { Outcome } from './runCases';
import type { Descriptions, Visit } from './Visit';

/** Milliseconds for which something fails, and in which all is to be whole again. */
export type Times = { fault: number; healing: number };

/** The same for a page that is opened later: it asks at once. Once the case has failed, it's enough to see what else is wrong. */
const OPENING_TIME = { usual: 30_000, failed: 5000 };

/** Milliseconds that a client may take to come up before anything fails. */
const STARTING_TIME = 120_000;

/**
 * Lets something fail for a while, and touches nothing until the open page is whole. Then it looks at
 * all others that are described, of which the first is the one that a start ends on.
 */
export async function tryCase(
  visit: Visit,
  tried: Case,
  wanted: Descriptions,
  times: Times,
): Promise<Outcome> {
  const { moment } = tried;
  const [first = '', ...others] = wanted.keys();
  const opened = moment === 'start' ? first : moment.page;
  const unready = await visit.compare(wanted.get(first) ?? [], Date.now() + STARTING_TIME);
  if (unready.length > 0) throw new Error(`The client has not come up: ${unready.join(' | ')}`);

  let isOver: Promise<void> | undefined;
  const begin = () => {
    isOver = tried.disturb(visit.demo, () => sleep(times.fault));
  };
  if (moment === 'start') await visit.restart(begin);
  else {
    begin();
    if (opened !== first) await visit.open(opened);
  }
  await isOver;

  const wellSince = Date.now();
  const wrong: Record<string, string[]> = {};
  const compare = async (name: string, patience: number) => {
    const deadline = Math.max(wellSince + times.healing, Date.now() + patience);
    const differences = await visit.compare(wanted.get(name) ?? [], deadline);
    if (differences.length > 0) wrong[name] = differences;
  };
  await compare(opened, 0);
  const healedAfter = Date.now() - wellSince;
  for (const name of [first, ...others].filter((name) => name !== opened)) {
    try {
      await visit.open(name);
      await compare(name, OPENING_TIME[Object.keys(wrong).length > 0 ? 'failed' : 'usual']);
    } catch (error) {
      wrong[name] = [`can't be opened: ${`${error}`.split('\n', 1)[0]}`];
      break; // whatever lies in the way does so for the others, too
    }
  }
  return { healedAfter, wrong };
}
