/*
 * Draws one row for a device, with its name, place, connection status and log-in, and turns a tap
 * into a log-in or a log-out. All that is shown is derived from the device and the stores in one
 * go. The rules on who can log in and who counts as logged in come from deviceLogin, so text,
 * disabled state and tap agree. Logging in starts at once, while logging out asks first.
 */
import * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import SecurityIntegrationsActions from '../../../actions/SecurityIntegrationsActions';
import { withAge } from '../../../common/integrations/getStatusText';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import {
  getDeviceConnectionStatusString,
  isConnectionKnown,
} from '../../../libs/securityIntegrations/sensorTexts';
import { formatString } from '../../../libs/UiUtils';
import { useStores } from '../../../libs/useStores';
import { follow } from '../../../stores/aggregators/follow';
import { placeOf } from '../../../stores/aggregators/placeOf';
import { getOldStateTime } from '../../../stores/aggregators/SecurityIntegrations';
import SecurityIntegrationsStore from '../../../stores/SecurityIntegrationsStore';
import { MessageDialogTypes } from '../../../types/MessageDialog';
import { canLogIn, isLoggedIn } from './deviceLogin';
import styles from './SecurityIntegrationsSectionItem.module.css';

type Device = KZWEB2.SecurityIntegrationsDevice;

/** Shows how a device stands, and logs the user in to it or out of it. */
export function SecurityIntegrationsSectionItem({ device }: { device: Device }) {
  // Computed together inside useStores, so that text, tone and disabled state belong to the same
  // moment. The parts of the place are reversed before they fill "{0} ({1})", so its last part
  // comes first.
  const { name, place, status, tone, login, isDisabled } = useStores(() => ({
    name: follow(device).name,
    place: formatString(KZ._('{0} ({1})'), placeOf(device).toReversed()),
    status: describeConnection(device),
    tone: getTone(device),
    login: describeLogin(device),
    isDisabled: !canLogIn(device),
  }));
  return (
    <PageSectionItem name={{ given: name }} disabled={isDisabled} onTap={() => switchLogin(device)}>
      <p className={styles.line}>{place}</p>
      <p className={styles.line}>
        {KZ._('Status: ')}
        <span className={styles[tone]}>{status}</span>
      </p>
      <p className={styles.line}>{`${KZ._('Login:')} ${login}`}</p>
    </PageSectionItem>
  );
}

/** What nobody knows says the same however old it is. */
function describeConnection(device: Device): string {
  const text = getDeviceConnectionStatusString(device.connectionStatus);
  // The age is added only to a status that is known.
  return isConnectionKnown(device.connectionStatus) ? withAge(text, device) : text;
}

function getTone(device: Device) {
  const { connectionSuccessful, notConnected } = KZWEB2.securityIntegrationsDeviceConnectionStatus;
  // Has to come first: a state that is old stays quiet even if it reports a successful connection,
  // and so doesn't pass for a current one.
  if (getOldStateTime(device) !== undefined || device.connectionStatus === notConnected) return 'quiet';
  return device.connectionStatus === connectionSuccessful ? 'good' : 'failed';
}

function describeLogin(device: Device): string {
  // The order matters, as a device may have a kept log-in and still not be connected. Such a
  // device shows "N/A" rather than "Logged In", in line with its disabled row.
  if (!canLogIn(device)) return KZ._('N/A');
  if (!isLoggedIn(device)) return KZ._('Not Logged In');
  const loggedIn = KZ._('Logged In');
  // The user may be missing, for then the text is "Logged In" without brackets.
  return device.user ? formatString(KZ._('{0} ({1})'), [loggedIn, device.user]) : loggedIn;
}

/**
 * Decides by the state at the time of the tap, not by what was last drawn.
 */
function switchLogin(device: Device): void {
  if (!isLoggedIn(device)) {
    SecurityIntegrationsActions.addLoginRequest(device);
    return;
  }
  ApplicationActions.showMessageDialog({
    message: formatString(KZ._('Are you sure you want to log out of {0}?'), [device.name]),
    type: MessageDialogTypes.YES_NO,
    onOK: () => {
      // Read when the user agrees, not when the question appears. There may be nothing kept, since
      // a device can also report by itself that it is logged in; the token is then undefined.
      const kept = SecurityIntegrationsStore.getCredentialsForDevice(device);
      SecurityIntegrationsActions.performDeviceLogout(device, kept?.token);
    },
  });
}
