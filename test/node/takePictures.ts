/** Takes the pictures of README.md: what a newcomer sees of the demo, in the built application. */
import { resolve } from 'node:path';
import type { Page } from 'playwright';
import { DemoService } from '../../demo/DemoService';
import { answerInternet } from './built/answerInternet';
import { SIZES } from './built/newcomer';
import { serveBuild } from './built/serveBuild';
import { button, enterAddress, title } from './built/user';

const demo = await DemoService.start({ protocol: 'https', recorders: ['depot'] });
const { address, browser, close } = await serveBuild(resolve('dist'));

async function openLivePage(page: Page): Promise<void> {
  await page.goto(address);
  await button(page, 'Decline').click();
  await enterAddress(page, new URL(demo.url).host);
  await button(page, 'LOGIN').click();
  await title(page, 'Servers').waitFor();
  await page.reload(); // the application begins with its first page then
  await title(page, 'Live').waitFor();
}

/** Waits until no panel says that its video is still to come. */
async function waitForVideo(page: Page): Promise<void> {
  const waiting = page.getByText('Video is buffering', { exact: true });
  await waiting.first().waitFor();
  while ((await waiting.count()) > 0) await waiting.first().waitFor({ state: 'detached' });
}

/** Near the end of what was searched, so that the timeline shows something on both sides. */
async function takeSearch(page: Page): Promise<void> {
  await button(page, 'Search').click();
  await button(page, 'Pause').waitFor();
  const timeline = page.getByRole('slider', { name: 'Timeline' });
  for (let step = 0; step < 22; step++) await timeline.press('PageUp');
  await button(page, 'Play').click();
  await button(page, 'Pause').waitFor();
  await waitForVideo(page);
  await page.screenshot({ path: 'docs/search-phone.jpg', type: 'jpeg', quality: 80 });
}

for (const size of ['desktop', 'phone'] as const) {
  const context = await browser.newContext({
    viewport: SIZES[size],
    locale: 'en-US',
    ignoreHTTPSErrors: true,
  });
  await answerInternet(context);
  const page = await context.newPage();
  await openLivePage(page);
  await waitForVideo(page);
  await page.screenshot({ path: `docs/live-${size}.jpg`, type: 'jpeg', quality: 80 });
  if (size === 'phone') await takeSearch(page);
  await context.close();
}
await close();
await demo.stop();
