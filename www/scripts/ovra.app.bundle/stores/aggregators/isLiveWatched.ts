import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../ApplicationStore';
import PanelStore from '../PanelStore';
import StartupStore from '../StartupStore';

/**
 * Whether somebody looks at the live page, as far as anybody can know: it is open, in front, and its video hasn't stopped since
 * nobody was there. No store tells when the window is hidden or seen again.
 */
export const isLiveWatched = (): boolean =>
  ApplicationStore.getCurrentPageInfo().pageId === PageTypes.live &&
  StartupStore.isComplete() &&
  !ApplicationStore.isAppPaused() &&
  !PanelStore.getState().isHeld &&
  !document.hidden;
