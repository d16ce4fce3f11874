import ApplicationActions from '../actions/ApplicationActions';
import type { PageType } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { MessageDialogTypes } from '../types/MessageDialog';

/**
 * Offers to load the page anew where nothing else helps, as after an update of the web service. Whoever declines is asked again on
 * another page, since they may need the missing part there, or be without alarms.
 */
export function offerNewPage(): () => void {
  let offeredOn: PageType | undefined;
  const offer = () => {
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    if (pageId === offeredOn) return;
    offeredOn = pageId;
    ApplicationActions.showMessageDialog.defer({
      type: MessageDialogTypes.YES_NO,
      message: KZ._('A part of this page is missing, perhaps since an update. Load this page anew now?'),
      onOK: () => location.reload(),
      outlivesPage: true,
    });
  };
  window.addEventListener('vite:preloadError', offer);
  return () => window.removeEventListener('vite:preloadError', offer);
}
