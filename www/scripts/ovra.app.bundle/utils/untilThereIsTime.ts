import { followStores } from '../libs/followStores';
import { PageTypes } from '../libs/PageTypes';
import { UxConstants } from '../libs/UxConstants';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';

/** A screen reader presses nothing: it only clicks. */
const TOUCHES = ['pointerdown', 'keydown', 'click'];

/**
 * Ends when there is time for what the first picture can do without: a camera plays, the page has shown none for a while, or
 * the user touches something, which may need the rest.
 */
export async function untilThereIsTime(): Promise<void> {
  const waiting = new AbortController();
  const { signal } = waiting;
  await new Promise<void>((resolve) => {
    for (const type of TOUCHES) window.addEventListener(type, () => resolve(), { capture: true, signal });
    let patience: number | undefined;
    const unfollow = followStores(() => {
      if (PanelStore.isPlaybackActive()) resolve();
      else if (ApplicationStore.getCurrentPageInfo().pageId !== PageTypes.splashScreen)
        patience ??= window.setTimeout(resolve, UxConstants.timeout.medium);
    });
    signal.addEventListener('abort', () => {
      unfollow();
      clearTimeout(patience);
    });
  });
  waiting.abort();
}
