import { useRef, useState } from 'react';
import * as KZWEB2 from '../../api-v2';
import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import { TextButton } from '../common/buttons/TextButton';
import { Dialog } from '../common/components/Dialog';
import textStyles from '../common/texts.module.css';
import { classNames } from '../libs/classNames';
import { getSensorActionString } from '../libs/securityIntegrations/sensorTexts';
import { formatString } from '../libs/UiUtils';
import { useStores } from '../libs/useStores';
import { nameInPlace } from '../stores/aggregators/placeOf';
import { isInReach } from '../stores/aggregators/Server';
import TapStore from '../stores/TapStore';
import type { KeptFor } from '../types/SecurityIntegrations';
import type { Tap } from '../types/Tap';
import { CredentialFields, type Typed } from './CredentialFields';
import styles from './DeviceLogin.module.css';
import { SaveOptions } from './SaveOptions';

/** Milliseconds for which a log-in is kept that outlives the run: the longest time that a web service grants. */
const LONGEST = 30 * 24 * 60 * 60_000;

type DeviceLoginProps = {
  device: KZWEB2.SecurityIntegrationsDevice;
  keptFor: KeptFor;
  onKeptForChange: (keptFor: KeptFor) => void;
};

/** Asks how to log in to a device, and how long to keep that. */
export function DeviceLogin({ device, keptFor, onKeptForChange }: DeviceLoginProps) {
  const { title, waiting, canLogIn } = useStores(() => {
    const [tap] = TapStore.getWaiting(device);
    return { title: nameInPlace(device), waiting: tap && describe(tap), canLogIn: isInReach(device.server) };
  });
  const [typed, setTyped] = useState<Typed>({ username: '', secret: '' });
  const [hasError, setHasError] = useState(false);
  const fields = useRef<HTMLDivElement>(null);
  const hasUsername = device.authType === KZWEB2.securityIntegrationsAuthType.userPass;

  const close = () => SecurityIntegrationsActions.acknowledgeLoginRequest(device);
  const logIn = () => {
    if (!canLogIn) return; // and nothing that was typed is lost
    const { secret } = typed;
    const username = typed.username.trim(); // a blank may have been pasted with it
    if (!(hasUsername ? username : secret)) {
      setHasError(true);
      fields.current?.querySelector('input')?.focus(); // which brings back a phone's keyboard
      return;
    }
    const credentials = hasUsername
      ? new KZWEB2.SecurityIntegrationsDeviceCredsTraditional(username, secret)
      : new KZWEB2.SecurityIntegrationsDeviceCredsAccessCode(secret);
    // Any shorter time may be over at once by the clock of the web service.
    const expiration = keptFor.saveCredentials ? new Date(Date.now() + LONGEST) : undefined;
    SecurityIntegrationsActions.performDeviceLogin({ device, credentials, expiration, ...keptFor });
    close();
  };

  return (
    <Dialog
      title={title}
      onRequestClose={close}
      buttons={() => (
        <>
          <TextButton onTap={close}>{KZ._('Cancel')}</TextButton>
          <TextButton disabled={!canLogIn} onTap={logIn}>
            {KZ._('OK')}
          </TextButton>
        </>
      )}
    >
      {waiting && <p className={classNames(textStyles.sixLines, styles.reason)}>{waiting}</p>}
      <CredentialFields
        ref={fields}
        hasUsername={hasUsername}
        typed={typed}
        hasError={hasError}
        onChange={(change) => {
          setTyped((before) => ({ ...before, ...change }));
          setHasError(false);
        }}
        onEnter={logIn}
      />
      <p role="status" className={classNames(textStyles.oneLine, styles.connection)}>
        {!canLogIn && formatString(KZ._('{0} ({1})'), [device.server.name, KZ._('Connecting')])}
      </p>
      <SaveOptions keptFor={keptFor} onChange={onKeptForChange} />
    </Dialog>
  );
}

/** What the user has tapped, and gets with the log-in. */
const describe = ({ item, action }: Tap<KZWEB2.SecurityIntegrationsDeviceSensor>): string =>
  formatString(KZ._('Log in to continue with "{0}" on {1}.'), [
    getSensorActionString(item.type, action),
    item.name,
  ]);
