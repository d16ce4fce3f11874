/** Runs before every file of browser tests. Texts stay English, since no language is set. */
import '../../www/css/base.css';
import '../../www/scripts/globals';
import { beforeAll } from 'vitest';
import { cdp } from 'vitest/browser';

/** Not among the commands that the type of `cdp` knows. */
type Session = { send(method: 'Page.bringToFront'): Promise<unknown> };

beforeAll(async () => {
  // Now and then Chromium draws a new page once or twice a second until it is in front, and every click waits for that.
  await (cdp() as unknown as Session).send('Page.bringToFront');
});
