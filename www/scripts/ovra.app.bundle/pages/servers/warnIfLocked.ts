import ApplicationActions from '../../actions/ApplicationActions';
import { credentials } from '../../libs/device/credentials';
import { UxConstants } from '../../libs/UxConstants';

let isTold = false;

/** For after a change to what is stored beside passwords: while the vault is closed, none of that is written. Tells it once. */
export function warnIfLocked(): void {
  const wasTold = isTold;
  isTold = credentials.isLocked;
  if (!isTold || wasTold) return;
  ApplicationActions.setSnackbar.defer({
    message: KZ._(
      'This device does not give access to the saved passwords. The change lasts only until the application is closed.',
    ),
    timeout: UxConstants.timeout.slow,
  });
}
