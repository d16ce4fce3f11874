import { useEffect, useState } from 'react';
import * as KZWEB2 from '../../api-v2';
import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import { late } from '../common/late';
import { appFlux } from '../libs/appFlux';
import { formatString } from '../libs/UiUtils';
import { useStores } from '../libs/useStores';
import SecurityIntegrationsStore from '../stores/SecurityIntegrationsStore';
import type { KeptFor } from '../types/SecurityIntegrations';
import { getSecurityIntegrationDeviceKey } from '../types/StoreUtils';
import { tellInTurn } from '../utils/tellInTurn';

const DeviceLogin = late(async () => (await import('./DeviceLogin')).DeviceLogin);

/** Serves whatever wants a log-in to an access-control or intrusion device: with a kept one, or by asking the user. */
export function LoginDialog() {
  const { device, kept, hasLogins } = useStores(() => {
    const wanted = SecurityIntegrationsStore.getCurrentLoginRequest();
    return {
      device: wanted,
      kept: wanted && SecurityIntegrationsStore.getCredentialsForDevice(wanted),
      hasLogins: SecurityIntegrationsStore.getAllDevices().some(wantsLogin),
    };
  });
  const [keptFor, setKeptFor] = useState<KeptFor>({ saveCredentials: false, sessionOnly: false });

  useEffect(() => {
    if (!device || !kept) return;
    const { token, tokenExpiration, sensorIds } = kept;
    const login = { device, token, tokenExpiration: new Date(tokenExpiration), sensorIds };
    SecurityIntegrationsActions.updateDeviceToken.defer(login);
  }, [device, kept]);

  // Whoever wants to open a door may have lost the network, or has no time to wait for the form.
  useEffect(() => {
    if (hasLogins) void DeviceLogin.preload();
  }, [hasLogins]);

  useEffect(() => appFlux.listenTo(SecurityIntegrationsActions.performDeviceLoginError, tellOfFailure), []);

  if (!device || kept) return null;
  const key = getSecurityIntegrationDeviceKey(device); // nothing typed for one device is there for the next
  return <DeviceLogin key={key} device={device} keptFor={keptFor} onKeptForChange={setKeptFor} />;
}

const wantsLogin = ({ authType }: KZWEB2.SecurityIntegrationsDevice) =>
  authType !== KZWEB2.securityIntegrationsAuthType.none;

const tellOfFailure = ({ name, server }: KZWEB2.SecurityIntegrationsDevice) =>
  tellInTurn(formatString(KZ._('Login to {0} failed.'), [name]), server);
