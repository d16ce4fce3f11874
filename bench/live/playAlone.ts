import { setTimeout as sleep } from 'node:timers/promises';
import { waitFor } from '../../test/node/engines/waitFor';
import { Chromium, DESKTOP } from '../Chromium';
import { readProbe } from '../start/Installation';
import { Tab } from '../Tab';

/** Milliseconds that a new browser is busy with itself. */
const SETTLING_TIME = 1000;

/** Milliseconds that players still need after their first pictures. */
const STARTING_TIME = 3000;

/**
 * Opens a page with video in a browser of its own that is left alone, and gives it to `measure` once it plays.
 * @param script runs before the page's own
 */
export async function playAlone<Result>(
  url: string,
  script: string,
  measure: (tab: Tab) => Promise<Result>,
): Promise<Result> {
  const browser = await Chromium.start();
  try {
    const tab = await Tab.open(browser, DESKTOP);
    await tab.send('Page.enable');
    for (const source of [script, await readProbe('live/frames')])
      await tab.send('Page.addScriptToEvaluateOnNewDocument', { source });
    await sleep(SETTLING_TIME);
    await tab.goto(url);
    await waitFor('video', () => tab.evaluate('countFrames()'));
    await sleep(STARTING_TIME);
    return await measure(tab);
  } finally {
    await browser.close();
  }
}
