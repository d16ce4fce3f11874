import { emptyClock } from './display';
import { endSearch, endSession } from './sessions';
import { endAllSupervision } from './supervision';
import { emptyImage } from './Viewer';

/** Ends all that the viewer does, also in a page that stays. It keeps what `restoreViewer` needs to go on. */
export function unloadViewer(): void {
  if (window.isUnloaded) return;
  window.isUnloaded = true;
  endSearch();
  endAllSupervision();
  emptyClock();
  emptyImage();
  if (window.s_I) endSession(window.s_I);
}
