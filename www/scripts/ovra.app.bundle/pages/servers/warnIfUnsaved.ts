import { delay } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import { credentials } from '../../libs/device/credentials';
import { UxConstants } from '../../libs/UxConstants';

/**
 * Tells the user when the password that they have just typed is gone after a restart.
 *
 * @param id under which the vault was to keep it
 */
export async function warnIfUnsaved(id: string): Promise<void> {
  if (credentials.state === 'waiting') await delay(UxConstants.timeout.medium); // it opens by itself, as a rule
  await credentials.settled();
  // Nothing is expected of what the vault was to forget: a desktop browser keeps no log-ins to recorders.
  if (credentials.get(id) === undefined || credentials.isSaved(id)) return;
  ApplicationActions.setSnackbar.defer({
    message: KZ._(
      'This device does not give access to the saved passwords. The change lasts only until the application is closed.',
    ),
    timeout: UxConstants.timeout.slow,
  });
}
