import { noop } from 'es-toolkit';
import type { PageType } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { MessageDialogTypes } from '../types/MessageDialog';
import { showInTurn } from './tellInTurn';

/**
 * Offers to load the page anew where nothing else helps, as after an update of the web service. Whoever declines is asked again on
 * another page, since they may need the missing part there, or be without alarms.
 */
export function offerNewPage(): () => void {
  let offeredOn: PageType | undefined;
  let takeBack = noop;
  const offer = () => {
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    if (pageId === offeredOn) return;
    offeredOn = pageId;
    takeBack(); // nobody has answered it on the page before
    takeBack = showInTurn({
      type: MessageDialogTypes.YES_NO,
      message: KZ._('A part of this page is missing, perhaps since an update. Load this page anew now?'),
      onOK: () => location.reload(),
    });
  };
  window.addEventListener('vite:preloadError', offer);
  return () => window.removeEventListener('vite:preloadError', offer);
}
