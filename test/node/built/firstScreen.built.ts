import { resolve } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import { answerInternet } from './answerInternet';
import { FIRST_SCREEN_LIMIT, weighFirstScreens } from './firstScreen';
import { serveBuild } from './serveBuild';

test(`the first screen needs at most ${FIRST_SCREEN_LIMIT} KB of compressed JavaScript`, async () => {
  const demo = await DemoService.start({ recorders: ['northGate'] });
  const { address, browser, close } = await serveBuild(resolve('dist'));
  onTestFinished(async () => {
    await close();
    await demo.stop();
  });
  const page = await browser.newPage({ locale: 'en-US' });
  await answerInternet(page.context());

  const { welcome, live } = await weighFirstScreens(page, address, demo.url);

  for (const { kilobytes, scripts } of [welcome, live]) {
    expect(scripts).not.toEqual([]);
    expect(kilobytes, scripts.join('\n')).toBeLessThanOrEqual(FIRST_SCREEN_LIMIT);
  }
});
