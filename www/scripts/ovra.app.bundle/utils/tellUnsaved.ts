import ApplicationActions from '../actions/ApplicationActions';
import { UxConstants } from '../libs/UxConstants';

/**
 * Tells whoever has left a page that what they have changed there isn't saved. It may be called within a dispatch.
 *
 * @param text of the button that makes up for it
 */
export const tellUnsaved = (text: string, callback: () => void): void =>
  ApplicationActions.setSnackbar.defer({
    message: KZ._('Your changes were not saved.'),
    timeout: UxConstants.timeout.slow,
    button: { text, callback },
  });
