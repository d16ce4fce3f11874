/*
 * Holds the compressed JavaScript of both clients' first screens to fixed limits. Each half of the
 * test starts its own demo service and opens a fresh page, on which the weighing functions walk
 * through the screens and return scripts with their kilobytes. Pages and services are released
 * when the test finishes, even if a limit is exceeded.
 */
import type { Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import type { RecorderName } from '../../../demo/steering';
import { pages } from '../../../www/scripts/api-v2/head/pages';
import { answerInternet } from './answerInternet';
import { build } from './build';
import {
  BROWSER_CLIENT_LIMIT,
  FIRST_SCREEN_LIMIT,
  type Weight,
  weighBrowserClient,
  weighFirstScreens,
} from './firstScreen';

async function startDemo(recorder: RecorderName): Promise<DemoService> {
  const demo = await DemoService.start({ recorders: [recorder] });
  onTestFinished(() => demo.stop());
  return demo;
}

async function openPage(): Promise<Page> {
  const page = await build.browser.newPage({ locale: 'en-US' });
  onTestFinished(() => page.close());
  await answerInternet(page.context());
  return page;
}

function expectAtMost(limit: number, ...weights: Weight[]): void {
  for (const { kilobytes, scripts } of weights) {
    // An empty list would weigh 0 KB and pass under any limit, so some script must have been
    // found. If the weight is too high, the message lists the scripts.
    expect(scripts).not.toEqual([]);
    expect(kilobytes, scripts.join('\n')).toBeLessThanOrEqual(limit);
  }
}

test(`the first screen needs at most ${FIRST_SCREEN_LIMIT} KB of compressed JavaScript, and that of the browser client ${BROWSER_CLIENT_LIMIT}`, async () => {
  const demo = await startDemo('northGate');
  const { welcome, live } = await weighFirstScreens(await openPage(), build.address, demo.url);
  expectAtMost(FIRST_SCREEN_LIMIT, welcome, live);

  const openSite = await startDemo('depot');
  const ours = await weighBrowserClient(await openPage(), openSite.url + pages.advanced);
  expectAtMost(BROWSER_CLIENT_LIMIT, ours.systems, ours.live);
});
