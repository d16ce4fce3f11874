import { LegacyWebSocketHandler } from '../../api-v2/channel/LegacyWebSocketHandler';
import type { Service } from '../../api-v2/Service';
import { ServiceJpegForwardingSettings } from '../../api-v2/service/ServiceJpegForwardingSettings';
import { Camera } from '../../api-v2/video/Camera';
import type { CameraOsdInfo } from '../../api-v2/video/CameraOsdInfo';
import { publish, subscribe } from '../core/bus';
import { elementOf } from '../core/elements';
import type { PanelItem, SystemRecord } from '../core/records';
import { getSystem } from '../state/queries';
import { ask } from './ask';
import { followCameras } from './cameraList';
import { chooseMode } from './chooseMode';
import { createSystem } from './createSystem';
import { endAllSessions } from './endLogin';
import { keepAlive } from './keepAlive';
import { loadSystem } from './loadSystem';
import { logIn } from './logIn';
import { logOut } from './logOut';
import { byName } from './order';
import { createOwnService } from './ownService';
import { isUnderWay } from './progress';
import { returnToLogin } from './returnToLogin';
import { StartNotice } from './StartNotice';
import { keepSharedLists } from './sharedLists';
import { startSystems } from './startSystems';

/** Connects the client to the web service that has served the page, and to its systems. Published as `main`. */
export class MainController {
  readonly service: Service;
  /** The list that all others hold as well, in the order of the systems' names. */
  readonly serversInformation: SystemRecord[] = [];
  readonly #notice = new StartNotice(elementOf('Right'));

  constructor({ resourceKey }: { resourceKey: string }) {
    this.#handleMessages();
    this.service = createService();
    publish('setStateControllerService', this.service);
    if (resourceKey) this.service.setResourceKey(resourceKey);
    returnToLogin(this.service);
    this.#listSystems();
    this.#learnAboutService();
    keepAlive(keepSharedLists(this.service));
    addEventListener('pagehide', () => void endAllSessions());
    addEventListener('pageshow', ({ persisted }) => {
      if (persisted) location.reload(); // its sessions have ended
    });
  }

  #handleMessages(): void {
    chooseMode();
    followCameras();
    subscribe('loadMultipleServers', (ids) => void startSystems(ids));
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
    subscribe('panelAttachedItem', (_panel, item) => void fetchText(item));
  }

  #listSystems(): void {
    this.#notice.showProgress();
    this.service.getServers(({ success }, servers = []) => {
      if (!success) {
        this.#notice.tellOfFailure(() => this.#listSystems());
        return;
      }
      for (const server of servers.toSorted(byName)) {
        this.serversInformation.push(createSystem(server));
      }
      publish('serverListRetrieved', this.serversInformation);
    });
  }

  #learnAboutService(): void {
    this.service.videoExportFormatTypes(({ success }, formats = []) => {
      if (success) publish('videoExportFormatsRetrieved', formats);
    });
    this.service.auth.getType(({ success }, type = '', info = {}) => {
      if (success) publish('authTypeRetrieved', type, info);
    });
  }
}

function createService(): Service {
  const service = createOwnService();
  service.websocket = new LegacyWebSocketHandler(service);
  service.jpegForwarding = new ServiceJpegForwardingSettings(true, 0, 0);
  return service;
}

/** Asks for the on-screen text of a camera that a panel begins to show. A digital-PTZ view has that of its camera. */
async function fetchText(item: PanelItem): Promise<void> {
  if (!(item instanceof Camera)) return;
  const { sourceCamera } = item;
  const answer = await ask<[CameraOsdInfo, Camera]>(
    'detail',
    () => true,
    (callback) => sourceCamera.config.getOsdInfo(callback, true),
  );
  const [status, osd] = answer ?? [];
  if (status?.success && osd) publish('cameraOsdRetrieved', osd, sourceCamera);
}
