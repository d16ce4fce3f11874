import { setTimeout as sleep } from 'node:timers/promises';
import { range } from 'es-toolkit';
import type { Page } from 'playwright';
import { waitFor } from '../../test/node/engines/waitFor';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Figure } from '../Figure';
import { PHONE } from '../start/Installation';
import { type Chance, createChance } from './createChance';
import { PROFILE } from './createProfile';
import { visitEvents } from './visitEvents';

const EVENTS = 100;

/** Milliseconds over which they are spread. */
const TIME = 50_000;

/** Milliseconds that a check may take on its way. */
const DELAY = 400;

/** Milliseconds that a busy machine takes until an event that was received is on the screen. */
const DRAWING_TIME = 500;

type Check = { sentAt: number; answeredAt?: number };

/** Which of many events come, how often, and whether they come as soon as they could, over a bad network. */
export const measureReceipt = (application: string): Promise<Figure[]> =>
  visitEvents(
    application,
    { links: range(EVENTS + 1).map((event) => ({ message: `Event ${event}` })), probes: ['events/cards'] },
    async ({ visit: { page }, trigger }) => {
      trigger(0, 0);
      await page.getByRole('button', { name: /^Events/ }).click();
      await page.getByText('Event 0', { exact: true }).waitFor();
      await page.setViewportSize({ ...PHONE, height: 400 * EVENTS }); // else only some cards are drawn

      const chance = createChance('bad network');
      const checks = await spoilNetwork(page, chance);
      const moments = range(EVENTS)
        .map(() => chance() * TIME)
        .sort((one, other) => one - other);
      const triggeredAt: number[] = [];
      const begin = Date.now();
      for (const [index, moment] of moments.entries()) {
        await sleep(begin + moment - Date.now());
        triggeredAt.push(Date.now());
        trigger(index + 1, index + 1);
      }
      const isAnswered = () => findAnswer(checks, triggeredAt.at(-1) ?? 0) !== undefined;
      await waitFor('the last answer', isAnswered);
      await sleep(2 * DRAWING_TIME);

      const seenAt = await page.evaluate<Record<string, number>>('seenAt');
      const shown = await page
        .locator('li p')
        .filter({ hasText: /^Event \d+$/ })
        .allTextContents();
      await page.unrouteAll({ behavior: 'ignoreErrors' }); // a check may be under way
      const count = (event: number) => shown.filter((text) => text === `Event ${event}`).length;
      const isLate = (time: number, index: number) =>
        (seenAt[`Event ${index + 1}`] ?? Number.POSITIVE_INFINITY) >
        (findAnswer(checks, time) ?? 0) + DRAWING_TIME;
      const missed = range(1, EVENTS + 1).filter((event) => count(event) === 0).length;
      const repeated = range(1, EVENTS + 1).filter((event) => count(event) > 1).length;
      const late = triggeredAt.filter(isLate).length - missed;
      const lost = checks.filter(({ answeredAt }) => answeredAt === undefined).length;
      return [
        {
          name: `of ${EVENTS} events, those missed, received twice, or later than by the first check that could tell`,
          value: missed + repeated + late,
          limit: 0,
          unit: '',
          beside: `${missed}, ${repeated} and ${late}; ${lost} of ${checks.length} checks lost`,
        },
      ];
    },
  );

/** Delays each check on its way there or back, and loses each tenth, there or back in turns. */
async function spoilNetwork(page: Page, chance: Chance): Promise<readonly Check[]> {
  const checks: Check[] = [];
  await page.route(`**/${urls.eventMonitoring}/${PROFILE}?*`, async (route) => {
    const check: Check = { sentAt: Date.now() };
    const number = checks.push(check);
    const [delay, way] = [chance() * DELAY, chance()];
    await sleep(delay * way);
    if (number % 20 === 10) return route.abort();
    const response = await route.fetch();
    await sleep(delay * (1 - way));
    if (number % 20 === 0) return route.abort();
    await route.fulfill({ response });
    check.answeredAt = Date.now();
  });
  return checks;
}

/** When the first check was answered that was sent after a moment. */
const findAnswer = (checks: readonly Check[], time: number): number | undefined =>
  checks.find(({ sentAt, answeredAt }) => sentAt > time && answeredAt !== undefined)?.answeredAt;
