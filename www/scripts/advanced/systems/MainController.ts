/*
 * Sets up the connection to the web service when the page starts. The constructor subscribes to
 * the bus first, then creates the service, publishes it and hands it to the helpers that go on
 * working with it. After that, control comes from outside: messages that name a system by its id
 * are resolved with getSystem and passed on to be loaded, logged in or logged out, while events of
 * the page call hurry, end the sessions or reload.
 */
import { hurry } from '@brinmoor/chain';
import { followReturns } from '@brinmoor/chain/sendInTurn';
import { LegacyWebSocketHandler } from '../../api-v2/channel/LegacyWebSocketHandler';
import type { Service } from '../../api-v2/Service';
import type { ServiceAuthInfo } from '../../api-v2/service/ServiceAuth';
import { publish, subscribe } from '../core/bus';
import { elementOf } from '../core/elements';
import type { SystemRecord } from '../core/records';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { chooseMode } from './chooseMode';
import { reconnectSystems } from './connectSystem';
import { endAllSessions } from './endLogin';
import { fetchText } from './fetchText';
import { forwardFrames } from './forwardFrames';
import { keepAlive } from './keepAlive';
import { keepSystems } from './keepSystems';
import { Link, ListLink } from './Link';
import { loadSystem } from './loadSystem';
import { logIn } from './logIn';
import { logOut } from './logOut';
import { createOwnService, keepResourceKey } from './ownService';
import { isUnderWay } from './progress';
import { renewLists } from './renewLists';
import { returnToLogin } from './returnToLogin';
import { StartNotice } from './StartNotice';
import { serviceLinks } from './serviceLinks';
import { keepSharedLists } from './sharedLists';
import { startSystems } from './startSystems';
import { followCameras } from './systemLists';

/** Connects the client to the web service that has served the page, and to its systems. Published as `main`. */
export class MainController {
  readonly service: Service;

  constructor({ resourceKey }: { resourceKey: string }) {
    // The handlers are in place before the service is created and handed on, so a message
    // published during the later steps finds them.
    this.#handleMessages();
    this.service = createService();
    publish('setStateControllerService', this.service);
    if (resourceKey) {
      this.service.setResourceKey(resourceKey);
      keepResourceKey(this.service);
    }
    const { auth } = this.service;
    auth.onUnauthorized = auth.onLost = returnToLogin;
    const notice = new StartNotice(elementOf('Right'));
    keepSystems(this.service, () => notice.tellOfFailure());
    this.#learnAboutService();
    keepSharedLists(this.service);
    keepAlive();
    addEventListener('pagehide', () => void endAllSessions());
    // The browser sets persisted when it brings the page back from its back/forward cache with all
    // script state intact. An ordinary load has it false and goes on without a reload.
    addEventListener('pageshow', ({ persisted }) => {
      if (persisted) location.reload(); // its sessions have ended
    });
  }

  /** For scripts of host pages. */
  get serversInformation(): SystemRecord[] {
    return state.serversInfo.map(({ instance }) => instance);
  }

  #handleMessages(): void {
    chooseMode();
    followCameras();
    reconnectSystems();
    // The user needs what belongs there.
    for (const name of ['modeChange', 'sideBarChange', 'loadConfigPage'] as const)
      subscribe(name, () => hurry());
    void renewLists();
    addEventListener('online', () => hurry());
    followReturns(() => hurry());
    subscribe('loadMultipleServers', (ids) => void startSystems(ids));
    // A system that is loaded already is only announced again, one that is under way is left
    // alone, and any other is loaded. An unknown id does nothing.
    subscribe('loadServer', (id) => {
      const system = getSystem(id);
      if (system?.loaded) publish('serverLoaded', system.server.id, true);
      else if (system && !isUnderWay(system)) void loadSystem(system);
    });
    subscribe('loginWithCredentials', (id, username, password) => {
      const system = getSystem(id);
      if (system) void logIn(system, { by: 'password', username, password });
    });
    subscribe('logoutServer', (id) => {
      const system = getSystem(id);
      if (system) logOut(system);
    });
    subscribe('panelAttachedItem', fetchText);
  }

  /**
   * Each link pairs a request with what is done with its answer. Both are asked without waiting
   * for each other, and only the one for the formats is put into serviceLinks, where other code
   * can reach it.
   */
  #learnAboutService(): void {
    const { service } = this;
    const formats = new ListLink<string>({
      keyOf: (format) => format,
      send: (callback) => service.videoExportFormatTypes(callback),
      take: (listed) => publish('videoExportFormatsRetrieved', listed),
    });
    const auth = new Link<[type: string, info: ServiceAuthInfo]>({
      send: (callback) => service.auth.getType(callback),
      // The defaults fill in for an undefined type or info, so subscribers get a string and an
      // object.
      take: (type = '', info = {}) => publish('authTypeRetrieved', type, info),
    });
    serviceLinks.exportFormats = formats;
    for (const link of [formats, auth]) void link.ask();
  }
}

/**
 * The socket handler is attached before the service is returned, so those who receive it through
 * setStateControllerService find its websocket set.
 */
function createService(): Service {
  const service = createOwnService();
  service.websocket = new LegacyWebSocketHandler(service);
  forwardFrames(service);
  return service;
}
