/**
 * Lets something fail until it shows, and touches nothing until the built clients are whole again. The benchmark's section
 * `healing` does so with whatever they ask for.
 */
import { resolve } from 'node:path';
import { test } from 'vitest';
import { titleOf } from '../../../bench/healing/Case';
import type { ClientName } from '../../../bench/healing/clients';
import { describePage } from '../../../bench/healing/describePage';
import { createSpecialCases } from '../../../bench/healing/specialCases';
import { Visit } from '../../../bench/healing/Visit';
import { build } from './build';

/** The clients ask again after a minute at the latest; the rest is for a busy machine. */
const PATIENCE = { timeout: 300_000, interval: 500 };

/** What the first page shows when all is well: a camera of the second recorder comes last. */
const WHOLE: Record<ClientName, readonly string[]> = {
  mobile: ['Main Gate: moving', 'Office Corridor: moving', 'Mill Race: moving'],
  browser: ['Panel 1, Main Gate: moving', 'Panel 4, Reception: moving', '- treeitem "Mill Race" [level=2]'],
};

const CASES = [
  'mobile, Live, a recorder restarts',
  'mobile, start, a recorder restarts',
  'mobile, start, an empty camera list of the first recorder',
  'browser, Live, a recorder restarts',
  'browser, start, a recorder restarts',
];

const cases = [...createSpecialCases('mobile'), ...createSpecialCases('browser')]
  .map((tried) => ({ title: titleOf(tried), tried }))
  .filter(({ title }) => CASES.includes(title));

test.concurrent.for(cases)(
  '$title: nothing is left of it',
  async ({ tried: { client, moment, disturb } }, { expect }) => {
    const application = { url: build.address, folder: resolve('dist') };
    await Visit.use(build.browser, application, client, async (visit) => {
      const look = () => describePage(visit.page);
      const whole = expect.arrayContaining([...WHOLE[client]]);
      await expect.poll(look, PATIENCE).toEqual(whole);

      let isOver: Promise<void> | undefined;
      const begin = () => {
        isOver = disturb(visit.demo, () => expect.poll(look, PATIENCE).not.toEqual(whole));
      };
      if (moment === 'start') await visit.restart(begin);
      else begin();
      await isOver;
      await expect.poll(look, PATIENCE).toEqual(whole);
    });
  },
);
