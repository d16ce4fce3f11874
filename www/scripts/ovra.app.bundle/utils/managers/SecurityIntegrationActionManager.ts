import { steadyNow } from '@brinmoor/chain';
import { difference } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import SecurityIntegrationsActions, {
  type FailedSensorAction,
} from '../../actions/SecurityIntegrationsActions';
import { appFlux } from '../../libs/appFlux';
import { followStores } from '../../libs/followStores';
import { Logger } from '../../libs/Logger';
import type { PageType } from '../../libs/PageTypes';
import { formatString } from '../../libs/UiUtils';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import type { SensorActionFailure, SensorRequest } from '../../types/SecurityIntegrations';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { tellInTurn } from '../tellInTurn';
import { watchSensor } from '../watchSensor';
import { type AfterRefusal, getCurrentPage, TAP_PATIENCE, whenInReach } from '../whenInReach';

const logger = Logger.getLogger('SecurityIntegrationActionManager');

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

/** What waits for a log-in, and where the user was when they asked for it. It has no deadline while they type. */
type Waiting = { page: PageType; deadline?: { time: number; timer: number } };

/**
 * Sends what the user asks of a door, a zone or the like: at once or after the log-in to its device, else never. What may have
 * been carried out isn't sent again, and the user hears of every action that may not have been.
 */
export class SecurityIntegrationActionManager {
  /** Ends the requests that are under way at a pause. */
  #run = new AbortController();
  readonly #waiting = new Map<SensorRequest, Waiting>();
  readonly #unsubscribes = [
    appFlux.listenTo(SecurityIntegrationsActions.performSensorAction, (request) => this.#begin(request)),
    appFlux.listenTo(SecurityIntegrationsActions.performSensorActionError, tellFailure),
    appFlux.listenTo(ApplicationActions.setRunState, (isPaused) => {
      if (isPaused) this.#giveUp();
    }),
    followStores(() => this.#releasePending()),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    for (const { deadline } of this.#waiting.values()) clearTimeout(deadline?.timer);
    this.#giveUp();
  }

  #giveUp(): void {
    this.#run.abort();
    this.#run = new AbortController();
  }

  /** The store has taken the action by now, unless the sensor was busy. */
  #begin(request: SensorRequest): void {
    const { sensor, action } = request;
    const isPending = () => SecurityIntegrationsStore.getState().pendingActions.includes(request);
    const wantsLogin = isPending();
    if (!wantsLogin && !SecurityIntegrationsStore.isActionActive(request)) return;
    whenInReach(sensor.device.server, (isInReach, afterRefusal) => {
      if (wantsLogin && !isPending()) return; // dropped meanwhile
      if (!isInReach || !isListed(sensor)) {
        SecurityIntegrationsActions.performSensorActionError.defer(sensor, action, 'unsent');
      } else if (wantsLogin) {
        SecurityIntegrationsActions.addLoginRequest.defer(sensor.device);
      } else {
        this.#send(request, afterRefusal);
      }
    });
  }

  /** @param afterRefusal left out when it is sent once more */
  #send(request: SensorRequest, afterRefusal?: AfterRefusal): void {
    const { sensor, action, duration } = request;
    const { performSensorActionSuccess, performSensorActionError, dropDeviceLogin } =
      SecurityIntegrationsActions;
    const attempt = new AbortController();
    const giveUp = () => attempt.abort();
    const timer = window.setTimeout(giveUp, TAP_PATIENCE);
    const { signal: pause } = this.#run;
    pause.addEventListener('abort', giveUp);
    sensor.performAction(
      (status, isCarriedOut = false, operationStatus) => {
        clearTimeout(timer);
        pause.removeEventListener('abort', giveUp);
        if (!status.success) logger.error('Security integration perform action failed', status.errorText);
        const failure = findFailure(status, isCarriedOut, operationStatus);
        const report = () => {
          if (failure) performSensorActionError.defer(sensor, action, failure);
          else performSensorActionSuccess.defer(sensor, action);
          if (isLoginLost(operationStatus)) dropDeviceLogin.defer(sensor.device);
          watchSensor(sensor, failure === undefined || failure === 'unanswered' ? action : undefined);
        };
        if (status.isRefused && afterRefusal)
          afterRefusal((isWorthRepeating) =>
            isWorthRepeating && isListed(sensor) ? this.#send(request) : report(),
          );
        else report();
      },
      action,
      duration,
      attempt.signal,
    );
  }

  /** Sends what has waited for a log-in, now that it is there, unless the user has left or has waited for too long. */
  #releasePending(): void {
    const { pendingActions } = SecurityIntegrationsStore.getState();
    for (const request of difference([...this.#waiting.keys()], pendingActions)) {
      clearTimeout(this.#waiting.get(request)?.deadline?.timer);
      this.#waiting.delete(request);
    }
    for (const request of pendingActions) {
      const { sensor, action } = request;
      const refuse = () => SecurityIntegrationsActions.performSensorActionError(sensor, action, 'unsent');
      const { page, deadline } = this.#wait(request, refuse);
      // The log-in may come on waking from a sleep, in which the timer has stood still.
      const isLate = deadline !== undefined && steadyNow() >= deadline.time;
      const isAllowed = SecurityIntegrationsStore.canUserPerformActionOnSensor(sensor.device, sensor.id);
      if (isLate || page !== getCurrentPage()) refuse();
      else if (!sensor.device.isLoggedIn() || SecurityIntegrationsStore.isSensorBusy(sensor)) continue;
      else if (isAllowed) SecurityIntegrationsActions.performSensorAction(request);
      else {
        refuse();
        endUselessLogin(sensor.device);
      }
    }
  }

  #wait(request: SensorRequest, refuse: () => void): Waiting {
    const { page, deadline }: Waiting = this.#waiting.get(request) ?? { page: getCurrentPage() };
    const isTyping = SecurityIntegrationsStore.isUserAsked(request.sensor.device);
    if (isTyping) clearTimeout(deadline?.timer);
    const waiting = isTyping ? { page } : { page, deadline: deadline ?? startDeadline(refuse) };
    this.#waiting.set(request, waiting);
    return waiting;
  }
}

const startDeadline = (onEnd: () => void): Waiting['deadline'] => ({
  time: steadyNow() + TAP_PATIENCE,
  timer: window.setTimeout(onEnd, TAP_PATIENCE),
});

/**
 * Ends a log-in that doesn't allow what it was typed for, unless the user wants to keep it: while it holds, nobody else can log in
 * for that.
 */
function endUselessLogin(device: KZWEB2.SecurityIntegrationsDevice): void {
  if (!SecurityIntegrationsStore.getCredentialsForDevice(device))
    SecurityIntegrationsActions.dropDeviceLogin.defer(device);
}

/** A sensor that has left its device takes nothing any more, whoever still shows it. */
const isListed = (sensor: Sensor) =>
  SecurityIntegrationsStore.getSensorByKey(getDeviceSensorKey(sensor)) === sensor;

const isLoginLost = (operationStatus?: number) =>
  operationStatus === KZWEB2.securityIntegrationsSensorErrorType.invalidSession;

function findFailure(
  { success, isRefused }: KZWEB2.ResponseStatus,
  isCarriedOut: boolean,
  operationStatus?: number,
): SensorActionFailure | undefined {
  if (!success) return isRefused ? 'refused' : 'unanswered';
  if (isCarriedOut) return undefined;
  return isLoginLost(operationStatus) ? 'loggedOut' : 'refused';
}

function tellFailure({ sensor: { name, device }, failure }: FailedSensorAction): void {
  const refusal = formatString(KZ._('Unable to perform action on {0}'), [name]);
  const messages = {
    unsent: formatString(KZ._('Unable to perform action on {0}.'), [name]),
    refused: refusal,
    loggedOut: formatString(KZ._('{0}. Invalid credentials.'), [refusal]),
    unanswered: formatString(KZ._('No answer about {0}. The action may have been carried out.'), [name]),
  };
  tellInTurn(messages[failure], device.server);
}
