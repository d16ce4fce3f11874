import ApplicationActions from '../../actions/ApplicationActions';
import { appFlux } from '../../libs/appFlux';
import { Logger } from '../../libs/Logger';
import { ownTexts } from './ownTexts';
import { readText } from './storedTexts';

const logger = Logger.getLogger('storage');

/** An entry of its own, since it changes with every few rows that are scrolled. */
export const SCROLL_VIEW_KEY = 'liveScrollViewCamera';

/** The place in this window, once there is one. In storage, another window may have left its own since then. */
let own: string | undefined;

/** Where the user has left the live scroll view: the key of the first camera on the screen. */
export const scrollViewPlace = {
  read: (): string | undefined => own ?? (readText(SCROLL_VIEW_KEY) || undefined),

  write(cameraKey: string): void {
    own = cameraKey;
    scrollViewPlace.keep();
  },

  /** Has the next start begin at the place of this window. */
  keep(): void {
    if (!own) return;
    ownTexts.keep(SCROLL_VIEW_KEY, own);
    try {
      localStorage.setItem(SCROLL_VIEW_KEY, own);
    } catch (reason) {
      logger.warn('the place in the scroll view is not kept', reason); // no storage, or a full one
    }
  },
};

appFlux.listenTo(ApplicationActions.resetAllData, () => {
  own = undefined;
  if (!readText(SCROLL_VIEW_KEY)) return;
  localStorage.removeItem(SCROLL_VIEW_KEY);
  ownTexts.keep(SCROLL_VIEW_KEY, '');
});
