import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import { answerInternet } from './answerInternet';
import { build } from './build';
import { FIRST_SCREEN_LIMIT, weighFirstScreens } from './firstScreen';

test(`the first screen needs at most ${FIRST_SCREEN_LIMIT} KB of compressed JavaScript`, async () => {
  const demo = await DemoService.start({ recorders: ['northGate'] });
  const page = await build.browser.newPage({ locale: 'en-US' });
  onTestFinished(async () => {
    await page.close();
    await demo.stop();
  });
  await answerInternet(page.context());

  const { welcome, live } = await weighFirstScreens(page, build.address, demo.url);

  for (const { kilobytes, scripts } of [welcome, live]) {
    expect(scripts).not.toEqual([]);
    expect(kilobytes, scripts.join('\n')).toBeLessThanOrEqual(FIRST_SCREEN_LIMIT);
  }
});
