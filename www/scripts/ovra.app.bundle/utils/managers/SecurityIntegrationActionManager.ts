import * as KZWEB2 from '../../../api-v2';
import { describeFailure, isRefusal } from '../../../api-v2/request/answers';
import { logInToDevice } from '../../actions/deviceLogins';
import SecurityIntegrationsActions, {
  type FailedSensorAction,
} from '../../actions/SecurityIntegrationsActions';
import TapActions from '../../actions/TapActions';
import { appFlux } from '../../libs/appFlux';
import { Logger } from '../../libs/Logger';
import { hasSensorStateUpdated } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import TapStore from '../../stores/TapStore';
import type { DeviceLogin, SensorActionFailure, SensorRequest } from '../../types/SecurityIntegrations';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import type { Tap } from '../../types/Tap';
import { carryOut, carryOutTap, type Readiness } from '../carryOut';
import { tellFailure } from '../tellFailure';
import { watchSensor } from '../watchSensor';

const logger = Logger.getLogger('SecurityIntegrationActionManager');

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;
type Device = KZWEB2.SecurityIntegrationsDevice;

/**
 * Sends what the user asks of a door, a zone or the like, and their log-ins to the devices. What may have been carried out
 * isn't sent again, and the user hears of every action that may not have been.
 */
export class SecurityIntegrationActionManager {
  readonly #unsubscribes = [
    // Actions can be fired once the dispatch is over.
    appFlux.listenTo(SecurityIntegrationsActions.performSensorAction, (request) =>
      queueMicrotask(() => act(request)),
    ),
    appFlux.listenTo(SecurityIntegrationsActions.performDeviceLogin, (login) =>
      queueMicrotask(() => logIn(login)),
    ),
    appFlux.listenTo(
      SecurityIntegrationsActions.performSensorActionError,
      ({ sensor, failure }: FailedSensorAction) => tellFailure(sensor, failure),
    ),
    appFlux.listenTo(SecurityIntegrationsActions.performDeviceLogoutError, (device) =>
      tellFailure(device, 'unanswered'),
    ),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    for (const tap of TapStore.getWaiting()) TapActions.endTap(tap);
  }
}

type ActionAnswer = {
  status: KZWEB2.ResponseStatus;
  isCarriedOut?: boolean;
  operationStatus?: number;
};

/** A busy sensor takes no other action, and the same one again adds nothing. Any other takes the place of one that waits. */
function act({ sensor, action, duration }: SensorRequest): void {
  const { device } = sensor;
  const known = TapStore.getTap(sensor);
  const isSame = known?.action === action && known.duration === duration;
  if (SecurityIntegrationsStore.isSensorBusy(sensor) || isSame) return;

  const tap = { item: sensor, action, duration, isNothingNew: hasSensorStateUpdated(sensor, action) };
  const replaced = device.isLoggedIn()
    ? []
    : TapStore.getWaiting(device).filter(({ item }) => item !== sensor);
  carryOutTap<ActionAnswer>(tap, {
    getReadiness: followLogin(sensor),
    send: (onAnswer, signal) =>
      sensor.performAction(
        (status, isCarriedOut, operationStatus) => onAnswer({ status, isCarriedOut, operationStatus }),
        action,
        duration,
        signal,
      ),
    isRefusal: ({ status }) => isRefusal(status),
    onEnd: (answer) => (answer === 'unsent' ? refuse(tap) : conclude(tap, answer)),
  });
  replaced.forEach(refuse); // a log-in is for one action
}

function refuse(tap: Tap<Sensor>): void {
  SecurityIntegrationsActions.performSensorActionError.defer(tap.item, tap.action, 'unsent');
  TapActions.endTap.defer(tap);
}

/** The sensor stays busy until it is known how it stands by now. */
function conclude(tap: Tap<Sensor>, { status, isCarriedOut, operationStatus }: ActionAnswer): void {
  const { item: sensor, action } = tap;
  const { performSensorActionSuccess, performSensorActionError, dropDeviceLogin } =
    SecurityIntegrationsActions;
  const failure = findFailure(status, isCarriedOut, operationStatus);
  if (failure) {
    const cause = status.success ? `refused by the device, ${operationStatus}` : describeFailure(status);
    logger.error('Security integration perform action failed', cause, sensor.name, `action ${action}`);
    performSensorActionError.defer(sensor, action, failure);
  } else {
    performSensorActionSuccess.defer(sensor, action);
  }
  TapActions.endTap.defer(tap);
  if (isLoginLost(operationStatus)) dropDeviceLogin.defer(sensor.device);
  watchSensor(sensor, failure === undefined || failure === 'unanswered' ? action : undefined);
}

/** Tells whether a sensor takes an action now. As soon as its recorder is in reach, the user is asked for a missing log-in. */
function followLogin(sensor: Sensor): (canSend: boolean) => Readiness {
  const { device } = sensor;
  let isRequested = false;
  return (canSend) => {
    if (!isListed(sensor)) return 'refused';
    if (device.isLoggedIn()) {
      if (SecurityIntegrationsStore.canUserPerformActionOnSensor(device, sensor.id)) return 'ready';
      endUselessLogin(device);
      return 'refused';
    }
    if (!isRequested && canSend) SecurityIntegrationsActions.addLoginRequest(device);
    if (!SecurityIntegrationsStore.isLoginAwaited(device)) return isRequested ? 'cancelled' : 'waiting';
    isRequested = true;
    if (SecurityIntegrationsStore.isUserAsked(device)) return 'asked';
    return SecurityIntegrationsStore.isLoggingIn(device) ? 'loggingIn' : 'waiting';
  };
}

/**
 * Ends a log-in that doesn't allow what it was typed for, unless the user wants to keep it: while it holds, nobody else can log in
 * for that.
 */
function endUselessLogin(device: Device): void {
  if (!SecurityIntegrationsStore.getCredentialsForDevice(device))
    SecurityIntegrationsActions.dropDeviceLogin.defer(device);
}

/** A sensor that has left its device takes nothing any more, whoever still shows it. */
const isListed = (sensor: Sensor) =>
  SecurityIntegrationsStore.getSensorByKey(getDeviceSensorKey(sensor)) === sensor;

const isLoginLost = (operationStatus?: number) =>
  operationStatus === KZWEB2.securityIntegrationsSensorErrorType.invalidSession;

function findFailure(
  status: KZWEB2.ResponseStatus,
  isCarriedOut?: boolean,
  operationStatus?: number,
): SensorActionFailure | undefined {
  if (!status.success) return isRefusal(status) ? 'refused' : 'unanswered';
  if (isCarriedOut) return undefined;
  return isLoginLost(operationStatus) ? 'loggedOut' : 'refused';
}

/** Whoever has fetched the password from another application may be back before the recorder is. */
function logIn(login: DeviceLogin): void {
  const { device, credentials, saveCredentials, sessionOnly } = login;
  const { username = '' } = credentials;
  const { performDeviceLoginSuccess, performDeviceLoginError } = SecurityIntegrationsActions;
  carryOut<Parameters<Parameters<typeof logInToDevice>[1]>[0]>({
    server: device.server,
    isWanted: () => SecurityIntegrationsStore.isLoggingIn(device),
    outlivesPause: true, // `logouts` decides which do
    send: (onAnswer, signal) => logInToDevice(login, onAnswer, signal),
    isRefusal: (answer) => answer === 'refused',
    onEnd: (answer) => {
      if (typeof answer === 'string') performDeviceLoginError.defer(device);
      else performDeviceLoginSuccess.defer({ ...answer, device, username, saveCredentials, sessionOnly });
    },
  });
}
