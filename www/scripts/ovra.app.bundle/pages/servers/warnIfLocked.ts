import ApplicationActions from '../../actions/ApplicationActions';
import { credentials } from '../../libs/device/credentials';
import { UxConstants } from '../../libs/UxConstants';

/** For after a change to what is stored beside passwords: while the vault is closed, none of that is written. */
export function warnIfLocked(): void {
  if (!credentials.isLocked) return;
  ApplicationActions.setSnackbar.defer({
    message: KZ._(
      'This device does not give access to the saved passwords. The change lasts only until the application is closed.',
    ),
    timeout: UxConstants.timeout.slow,
  });
}
