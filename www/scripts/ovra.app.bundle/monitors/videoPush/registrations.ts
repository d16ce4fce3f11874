import { partition } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { withoutSilent } from '../../../api-v2/server/withoutSilent';
import { beforeLogout } from '../../actions/farewells';
import VideoPushActions from '../../actions/VideoPushActions';
import { appFlux } from '../../libs/appFlux';
import { followStores } from '../../libs/followStores';
import { generateGuid } from '../../libs/GeneralUtils';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import { getConnectedServers, getServersFor } from '../../stores/aggregators/Server';
import VideoPushStore from '../../stores/VideoPushStore';
import { getServerKey, getServiceKey, isOwnedBy } from '../../types/StoreUtils';
import { VideoPushMessageStatuses } from '../../types/VideoPushMessageStatuses';
import { untilInstallationKnown } from '../../utils/installation';
import { lacksExternalLogin } from '../../utils/steps/externalLogin';
import { DisplayRegistration, type Wish } from './DisplayRegistration';

/*
 * Keeps every web service informed of this device. It loads when that is first needed, and lasts as long as the page: a
 * reset, too, has to withdraw the device.
 */

/** By service key. */
const registrations = new Map<string, DisplayRegistration>();

/**
 * All windows of a browser are one display, and so are all entries for one web service. What one of them withdraws as it goes,
 * the others tell anew, once that must have arrived.
 */
const withdrawals = new BroadcastChannel('displayWithdrawn');
const tellAnew = () =>
  setTimeout(() => {
    for (const registration of registrations.values()) registration.repeat();
  }, UxConstants.interval.medium);
withdrawals.onmessage = tellAnew;

beforeLogout((ownerKey) => {
  for (const registration of registrations.values()) registration.leave(ownerKey);
  withdrawals.postMessage(ownerKey);
  if (isListedTwice(ownerKey)) tellAnew();
});

/** Whether a recorder that is being left, or one behind the web service that is, also stands behind another entry. */
function isListedTwice(ownerKey: string): boolean {
  const isLeft = (server: KZWEB2.Server) => !ownerKey || isOwnedBy(getServerKey(server), [ownerKey]);
  const [left, others] = partition(getConnectedServers(), isLeft);
  return left.some(({ macAddress }) => macAddress && others.some((other) => other.macAddress === macAddress));
}

// Two displays of one id would take each other's messages.
void untilInstallationKnown().then(() =>
  followStores(() => {
    nameDevice();
    if (VideoPushStore.getReceivingEnabled()) {
      for (const { service } of getServersFor('watch')) getRegistration(service);
    }
    checkRegistrations();
  }),
);

// It may have forgotten this device, as in a restart, which a device that only sends hears from nobody else.
appFlux.listenTo(VideoPushActions.setMessageStatus, ({ message, status }) => {
  const service = message.target?.servers[0]?.service;
  if (service && status === VideoPushMessageStatuses.failed) registerAnew(service);
});

/** Calls once a web service knows this device, or can't be told. */
export async function register(service: KZWEB2.Service, proceed: () => void): Promise<void> {
  await untilInstallationKnown();
  nameDevice();
  getRegistration(service).whenKnown(proceed);
}

/** Tells the web services what has changed about this device. */
export function checkRegistrations(): void {
  for (const registration of registrations.values()) registration.check();
}

/** Tells a web service again of this device, since it has lost what it was told. */
export function registerAnew(service: KZWEB2.Service): void {
  getRegistration(service).repeat();
}

/** Without a GUID of its own, the device would be another display after each request. */
function nameDevice(): void {
  if (!VideoPushStore.getGuid()) VideoPushActions.setGuid(generateGuid());
}

function getRegistration(service: KZWEB2.Service): DisplayRegistration {
  const key = getServiceKey(service);
  const registration = registrations.get(key) ?? new DisplayRegistration(() => getWish(key));
  registrations.set(key, registration);
  return registration;
}

function getWish(serviceKey: string): Wish {
  const isBehind = ({ service }: KZWEB2.Server) =>
    getServiceKey(service) === serviceKey && !lacksExternalLogin(service);
  const connected = withoutSilent(getConnectedServers().filter(isBehind));
  const open = getServersFor('watch').filter((server) => connected.includes(server));
  const isAwake = !ApplicationStore.isAppPaused();
  return {
    display: {
      guid: VideoPushStore.getGuid(),
      name: VideoPushStore.getName(),
      capabilities: VideoPushStore.getCapabilities(),
      maxPanels: VideoPushStore.getMaxVideoPanels(),
    },
    listedOn: isAwake && VideoPushStore.getReceivingEnabled() ? open : [],
    open,
    connected,
    isAwake,
  };
}
