/*
 * Hears of failed log-ins to recorders and to web services, and takes both through the same steps.
 * A refusal is remembered by its status object, may start a wait for the recorder to come back,
 * and is then matched with the alert that the store holds for it. The announcement follows later,
 * and needs a start that is over.
 */
import type * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import { awaitRecorder } from '../../../api-v2/server/awaitRecorder';
import { getRefusalReason } from '../../../api-v2/server/login';
import { allowLoginAgain, getRefusal } from '../../actions/refusedLogins';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import ServerStore from '../../stores/ServerStore';
import StartupStore from '../../stores/StartupStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { repeat } from '../repeat';
import { createLogin } from '../steps/createLogin';
import { announceAlerts } from './announceAlerts';

/** Tells the user at once of a password that is refused while the application runs. A start tells of its own. */
export class RefusalManager {
  /** A password that is held back is reported with the status of its first refusal, and is no news. */
  readonly #known = new WeakSet<KZWEB2.ResponseStatus>();
  readonly #unsubscribes = [
    appFlux.listenTo(ServerActions.performLoginError, ({ server, status }) =>
      this.#tell(status, server.service, server),
    ),
    appFlux.listenTo(ServiceActions.performExternalAuthLoginError, ({ service, status }) =>
      this.#tell(status, service),
    ),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
  }

  #tell(status: KZWEB2.ResponseStatus | undefined, service: KZWEB2.Service, server?: KZWEB2.Server): void {
    if (!status || !isRefusal(status) || this.#known.has(status)) return;
    this.#known.add(status);
    if (server && getRefusalReason(status)) logInOnceBack(server, status);
    const alert = SystemAlertsStore.getConfigAlerts().find((raised) => raised.service === service);
    // For a web service's own log-in the server is undefined, which matches an error without a
    // recorder. The last match is the one announced.
    const error = alert?.errors.findLast((raised) => raised.server === server);
    if (error && StartupStore.isOver()) runLater(() => announceAlerts(error.description));
  }
}

function logInOnceBack(server: KZWEB2.Server, refusal: KZWEB2.ResponseStatus): void {
  awaitRecorder(server, {
    repeat: (getState, ask) => repeat(server, getState, ask),
    // The wait holds for this very refusal: a recorder that is switched off, or refused with
    // another status, is no longer wanted.
    isWanted: () => ServerStore.isEnabled(server) && getRefusal(server) === refusal,
    onBack() {
      // The refusal is lifted before the log-in is queued, so that the password isn't still held
      // back when its turn comes.
      allowLoginAgain(server);
      ServerActions.performLogin.defer(...createLogin(server));
    },
  });
}
