import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import type { ActionReference } from '../../libs/appFlux';
import { isLoginRequired } from '../../libs/OvraUtils';
import { getServerKey } from '../../libs/StoreUtils';
import APIFetchStore from '../../stores/APIFetchStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { APIFetchState } from '../../types/APIFetchState';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { SequenceProcessingQueue } from '../../utils/SequenceProcessingQueue';
import { type QueuedItem, SequenceQueueItem } from '../../utils/SequenceQueueItem';

/** Asks a web service for its recorders, and each recorder for its cameras, until `close` is called. */
export class WebServiceConnection {
  readonly #queue = new SequenceProcessingQueue();
  readonly #unsubscribe: () => void;

  constructor(readonly service: KZWEB2.Service) {
    service.jpegForwarding.enabled = false; // a page full of small pictures must not load them in full size
    // A step ends when the state of its call says so, which its dispatch has yet to finish telling.
    this.#unsubscribe = APIFetchStore.listen(() => setTimeout(this.#queue.loop));
    this.start();
  }

  /** Begins, or tries again. */
  start(): void {
    ServiceActions.enableService(this.service); // forgets how earlier calls have ended
    this.#queue.enqueue([
      createStep(ServiceActions.fetchServers, [this.service]),
      SequenceQueueItem.fromSynchronous(() => this.#enterOpenRecorders()),
    ]);
    this.#queue.loop();
  }

  /** Logs in to a recorder with a user name and a password, then asks for its cameras. */
  logIn(server: KZWEB2.Server, username: string, password: string): void {
    ServerActions.enableServer(server);
    this.#enter(server, [server, ServerLoginTypes.explicit, username, password]);
  }

  close(): void {
    this.#unsubscribe();
    this.#queue.cleanup();
  }

  #enterOpenRecorders(): void {
    const serviceUserData = ServiceStore.getUserData(this.service);
    for (const server of ServerStore.getServers()) {
      if (server.service !== this.service) continue;
      if (isLoginRequired(server, ServerStore.getUserData(server), serviceUserData)) continue;
      this.#enter(server, [server, server.canAutoLogin ? ServerLoginTypes.auto : ServerLoginTypes.none]);
    }
  }

  #enter(server: KZWEB2.Server, login: Parameters<typeof ServerActions.performLogin>): void {
    const isOpen = () => server.isPassthroughServer() || server.isLoggedIn();
    const steps = [
      createStep(ServerActions.performLogin, login),
      createStep(ServerActions.fetchCameras, [server], isOpen),
    ];
    this.#queue.enqueue(steps, getServerKey(server));
    setTimeout(this.#queue.loop);
  }
}

type Call<Params extends readonly unknown[]> = ActionReference<unknown, `${string}.${string}`> & {
  (...params: Params): void;
  defer(...params: Params): void;
};

/** A step that starts a call about its first parameter, and ends when the call has succeeded or failed. */
function createStep<Params extends readonly [source: object, ...others: unknown[]]>(
  call: Call<Params>,
  params: Params,
  isWanted = () => true,
): QueuedItem {
  return new SequenceQueueItem(call, params, '', {
    onBefore(item) {
      item.shouldExecute = isWanted();
    },
    onProgress(item) {
      const state = APIFetchStore.getAPIFetchState(params[0], call);
      item.failed = state === APIFetchState.error;
      item.complete = item.failed || state === APIFetchState.success;
    },
  });
}
