import ApplicationActions from '../actions/ApplicationActions';
import { MessageDialogTypes } from '../types/MessageDialog';

/** Offers to load the page anew where nothing else helps, as after an update of the web service. Who declines isn't asked again. */
export function offerNewPage(): () => void {
  const offer = () =>
    ApplicationActions.showMessageDialog.defer({
      type: MessageDialogTypes.YES_NO,
      message: KZ._('A part of this page is missing, perhaps since an update. Load this page anew now?'),
      onOK: () => location.reload(),
      outlivesPage: true,
    });
  window.addEventListener('vite:preloadError', offer, { once: true });
  return () => window.removeEventListener('vite:preloadError', offer);
}
