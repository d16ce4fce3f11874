import { cdp } from 'vitest/browser';

/** Not among the commands that the type of `cdp` knows. */
type Session = { send(method: 'Page.bringToFront'): Promise<unknown> };

/** Now and then Chromium draws a new page once or twice a second until it is in front, and every click waits for that. */
export async function bringToFront(): Promise<void> {
  await (cdp() as unknown as Session).send('Page.bringToFront');
}
