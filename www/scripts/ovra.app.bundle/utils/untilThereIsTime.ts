import { once } from 'es-toolkit';
import { followStores } from '../libs/followStores';
import { UxConstants } from '../libs/UxConstants';
import PanelStore from '../stores/PanelStore';

/** A screen reader presses nothing: it only clicks. */
const TOUCHES = ['pointerdown', 'keydown', 'click'];

/**
 * Ends when there is time for what the first picture can do without: a camera plays, or none has for a while, as when a start
 * waits for web services that are out of reach, or the user touches something, which may need the rest.
 */
export async function untilThereIsTime(): Promise<void> {
  const waiting = new AbortController();
  const { signal } = waiting;
  await new Promise<void>((resolve) => {
    for (const type of TOUCHES) window.addEventListener(type, () => resolve(), { capture: true, signal });
    const unfollow = followStores(() => PanelStore.isPlaybackActive() && resolve());
    const patience = setTimeout(resolve, UxConstants.timeout.medium);
    signal.addEventListener('abort', () => {
      unfollow();
      clearTimeout(patience);
    });
  });
  waiting.abort();
}

/** The same for what a whole run does once: later on, there is always time for it. */
export const untilStartLeavesTime = once(untilThereIsTime);
