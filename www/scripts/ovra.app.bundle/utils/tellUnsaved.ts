import ApplicationActions from '../actions/ApplicationActions';
import { UxConstants } from '../libs/UxConstants';

/** The id of the message. */
const UNSAVED = 'unsaved';

/**
 * Tells whoever has left a page that what they have changed there isn't saved. It may be called within a dispatch.
 *
 * @param text of the button that makes up for it
 */
export const tellUnsaved = (text: string, callback: () => void): void =>
  ApplicationActions.setSnackbar.defer({
    id: UNSAVED,
    message: KZ._('Your changes were not saved.'),
    timeout: UxConstants.timeout.slow,
    button: { text, callback },
  });

/** For whoever has come back and applied their changes by now. What they had changed before must not take the place of that. */
export const withdrawUnsaved = (): void => ApplicationActions.deleteSnackbar(UNSAVED);
