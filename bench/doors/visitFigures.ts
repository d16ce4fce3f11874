import { setTimeout as sleep } from 'node:timers/promises';
import { countHeld } from '../countHeld';
import type { Figure } from '../Figure';
import type { Visit } from '../lists/Visit';
import { isNoKeepAlive, openBar } from './visitFactories';

const VISITS = 200;

/** Milliseconds in which a poll that goes on comes round, and whatever ends has ended. */
const RESTING_TIME = 6000;

/** What is left of subscriptions, polls and timers by many visits to all pages with doors, alarms and triggers. */
export async function measureVisits(visit: Visit): Promise<Figure> {
  await goRound(visit); // makes what is made once and kept
  const before = await countLeft(visit);
  let visits = 0;
  while (visits < VISITS) visits += await goRound(visit);
  const after = await countLeft(visit);
  const { subscriptions, polls } = after;
  const timers = after.timers - before.timers;
  return {
    name: `subscriptions, polls and timers left by ${VISITS} visits`,
    value: subscriptions + polls + Math.max(timers, 0),
    limit: 0,
    unit: '',
    beside: `${subscriptions}, ${polls} and ${timers}`,
  };
}

/** Goes through all of these pages, and gives how many visits that were. */
async function goRound(visit: Visit): Promise<number> {
  const { page } = visit;
  let visits = 0;
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).first().click();
  const see = async (button: string, title = button) => {
    await tap(button);
    await page.getByRole('heading', { name: title, exact: true, level: 1 }).waitFor();
    visits += 1;
  };

  await tap('Menu');
  await see('Doors');
  await see('Hall 1 Door 1');
  await see('Back', 'Doors');
  await tap('Menu');
  await see('Partitions');
  await see('Wing 1');
  if (await page.getByRole('button', { name: 'Expand' }).count()) await tap('Expand');
  await see('Wing 1 Zone 1');
  await see('Back', 'Wing 1');
  await see('Back', 'Partitions');
  await tap('Menu');
  await see('Soft Triggers');
  await tap('Menu');
  await see('Live');
  await openBar(visit);
  await tap('Back');
  await tap('Menu');
  await tap('Configuration');
  await see('SECURITY INTEGRATIONS', 'Security Integrations');
  await tap('Back');
  return visits;
}

async function countLeft({ page, installation: { demo } }: Visit) {
  await page.getByRole('button', { name: 'Menu', exact: true }).click();
  await page.getByRole('button', { name: 'About', exact: true }).click();
  await sleep(RESTING_TIME);
  demo.forgetRequests();
  await sleep(RESTING_TIME);
  return {
    subscriptions: await page.evaluate<number>('countSubscriptions()'),
    polls: demo.requests().filter(isNoKeepAlive).length,
    timers: (await countHeld(page)).timers,
  };
}
