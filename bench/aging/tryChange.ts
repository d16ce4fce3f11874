import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright';
import { SETTLING_TIME } from '../healing/countAtRest';
import { compareDescriptions, describePage } from '../healing/describePage';
import type { Outcome } from '../healing/runCases';
import type { Visit } from '../healing/Visit';
import type { AgingCase } from './changes';

/**
 * Milliseconds until a page reads like a fresh one: while it is left open, and when it is opened after the change. What is gone
 * must be missing three times before that is believed.
 */
const TIMES = { leftOpen: 120_000, opened: 35_000 };

/** Milliseconds between two looks at both pages. */
const PAUSE = 1000;

/**
 * Changes the site and touches nothing until the open page reads like that of a client which has started since. Then it
 * opens the other pages that show what has changed, in both.
 */
export async function tryChange(browser: Browser, visit: Visit, tried: AgingCase): Promise<Outcome> {
  const { moment, others, prepare, make } = tried;
  await visit.rest(true);
  await visit.restart(() => prepare?.(visit.demo));
  await visit.rest(!prepare);
  const address = visit.page.url(); // which holds the panels, in one of the clients, while they are shown
  await sleep(SETTLING_TIME);
  if (moment.page !== 'Live') await visit.open(moment.page);
  await visit.rest(false);

  make(visit.demo);
  const changedAt = Date.now();
  return visit.withFresh(browser, address, async (fresh) => {
    const wrong: Record<string, string[]> = {};
    const compare = async (name: string, deadline: number) => {
      const differences = await compareUntil(deadline, visit, fresh);
      if (differences.length > 0) wrong[name] = differences;
    };
    await fresh.rest(false);
    if (moment.page !== 'Live') await fresh.open(moment.page);
    await fresh.rest(false);
    await compare(moment.page, changedAt + TIMES.leftOpen);
    const healedAfter = Date.now() - changedAt;
    for (const name of others) {
      await Promise.all([visit, fresh].map((both) => both.open(name)));
      const openedAt = Date.now();
      await fresh.rest(false);
      await compare(name, openedAt + TIMES.opened);
    }
    return { healedAfter, wrong };
  });
}

/** Waits until both pages read the same. Otherwise, it gives what differs. */
async function compareUntil(deadline: number, visit: Visit, fresh: Visit): Promise<string[]> {
  for (;;) {
    const [seen = [], wanted = []] = await Promise.all([visit, fresh].map(({ page }) => describePage(page)));
    const differences = compareDescriptions(wanted, seen);
    if (differences.length === 0 || Date.now() > deadline) return differences;
    await sleep(PAUSE);
  }
}
