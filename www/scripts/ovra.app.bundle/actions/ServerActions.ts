import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { type ServerLoginType, ServerLoginTypes } from '../types/ServerLoginTypes';
import type { StoredDocument } from '../types/StoredDocument';
import { Logger } from '../utils/Logger';

const logger = Logger.getLogger('ServerActions');

export type ServerLogin = { server: KZWEB2.Server; loginType: ServerLoginType };
export type ServerLoginRequest = ServerLogin & { username: string; password: string };
/** There is no status when nothing was sent, since the log-in type was none of the known ones. */
export type FailedServerLogin = ServerLogin & { status?: KZWEB2.ResponseStatus };
export type FetchedCameras = { server: KZWEB2.Server; cameras: readonly KZWEB2.Camera[] };
export type FetchedAudioDevices = { server: KZWEB2.Server; audioDevices: readonly KZWEB2.AudioDevice[] };
export type StatusRequest = { server: KZWEB2.Server; items: readonly object[] };
export type FetchedStatus = { server: KZWEB2.Server; status: KZWEB2.Status };
/** `status` says whether the session still holds. */
export type CheckedSession = { server: KZWEB2.Server; status: boolean };

/** How the user wants to log in to a recorder. An empty password leaves the stored one as it is. */
export type ServerSettings = ServerLoginRequest;

/** What is done with one recorder: whether it is in use, its log-in, and what it holds. */
class ServerActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  enableServer(server: KZWEB2.Server) {
    return server;
  }

  disableServer(server: KZWEB2.Server) {
    return server;
  }

  updateServerSettings(settings: ServerSettings) {
    return settings;
  }

  /** Forgets what was learnt about a recorder since its log-in. */
  resetInstanceData(server: KZWEB2.Server) {
    return server;
  }

  /** Tells whether the page of recorders was opened from the menu, and not from the settings. */
  setIsMenuButton(isMenu: boolean) {
    return isMenu;
  }

  /** Logs in to a recorder. The user name and password count only for the types that take them. */
  performLogin(
    server: KZWEB2.Server,
    loginType: ServerLoginType,
    username = '',
    password = '',
  ): ServerLoginRequest {
    const report = (status: KZWEB2.ResponseStatus) => {
      if (status.success) {
        ServerActions.performLoginSuccess.defer(server, loginType);
      } else {
        logger.error('perform login', server.name, status.errorText);
        ServerActions.performLoginError.defer(server, loginType, status);
      }
    };
    switch (loginType) {
      case ServerLoginTypes.explicit:
      case ServerLoginTypes.serviceDefault:
        server.login(report, username, password);
        break;
      case ServerLoginTypes.auto:
        server.loginStoredCredentials(report);
        break;
      case ServerLoginTypes.none:
        ServerActions.performLoginSuccess.defer(server, loginType);
        break;
      default:
        logger.error('perform login', 'invalid login type', loginType);
        ServerActions.performLoginError.defer(server, loginType);
    }
    return { server, loginType, username, password };
  }

  performLoginSuccess(server: KZWEB2.Server, loginType: ServerLoginType): ServerLogin {
    return { server, loginType };
  }

  performLoginError(
    server: KZWEB2.Server,
    loginType: ServerLoginType,
    status?: KZWEB2.ResponseStatus,
  ): FailedServerLogin {
    return { server, loginType, status };
  }

  /** Tells the recorder that the session is over. The stores forget it without waiting for the answer. */
  performLogout(server: KZWEB2.Server, loginType: ServerLoginType): ServerLogin {
    switch (loginType) {
      case ServerLoginTypes.explicit:
      case ServerLoginTypes.serviceDefault:
      case ServerLoginTypes.auto:
        endSession(server);
        break;
      case ServerLoginTypes.none:
        ServerActions.performLogoutSuccess.defer(server);
        break;
      default:
        logger.error('perform logout', 'invalid login type', loginType);
        ServerActions.performLogoutError.defer(server);
    }
    return { server, loginType };
  }

  performLogoutSuccess(server: KZWEB2.Server) {
    return server;
  }

  performLogoutError(server: KZWEB2.Server) {
    return server;
  }

  fetchCameras(server: KZWEB2.Server) {
    server.getCameras((status, cameras) => {
      if (status.success && cameras) {
        ServerActions.fetchCamerasSuccess.defer(server, cameras);
      } else {
        logger.error('fetch cameras', server.name, status.errorText);
        ServerActions.fetchCamerasError.defer(server);
      }
    }, true);
    return server;
  }

  fetchCamerasSuccess(server: KZWEB2.Server, cameras: readonly KZWEB2.Camera[]): FetchedCameras {
    return { server, cameras };
  }

  fetchCamerasError(server: KZWEB2.Server) {
    return server;
  }

  fetchAudioDevices(server: KZWEB2.Server) {
    server.getAudioDevices((status, devices) => {
      if (status.success && devices) {
        ServerActions.fetchAudioDevicesSuccess.defer(server, devices);
      } else {
        logger.error('fetch audio devices', server.name, status.errorText);
        ServerActions.fetchAudioDevicesError.defer(server);
      }
    });
    return server;
  }

  fetchAudioDevicesSuccess(
    server: KZWEB2.Server,
    audioDevices: readonly KZWEB2.AudioDevice[],
  ): FetchedAudioDevices {
    return { server, audioDevices };
  }

  fetchAudioDevicesError(server: KZWEB2.Server) {
    return server;
  }

  /** Asks what cameras, soft triggers and maps report right now. */
  fetchStatus(server: KZWEB2.Server, items: readonly object[]): StatusRequest {
    const report = (reply: KZWEB2.ResponseStatus, status?: KZWEB2.Status) => {
      if (reply.success && status) {
        ServerActions.fetchStatusSuccess.defer(server, status);
      } else {
        logger.error('fetch status', server.name, reply.errorText);
        ServerActions.fetchStatusError.defer(server);
      }
    };
    server.getStatus(report, items);
    return { server, items };
  }

  fetchStatusSuccess(server: KZWEB2.Server, status: KZWEB2.Status): FetchedStatus {
    return { server, status };
  }

  fetchStatusError(server: KZWEB2.Server) {
    return server;
  }

  /** Asks the web service to keep the session open. */
  performKeepAlive(server: KZWEB2.Server) {
    server.notifyUse((status) => {
      if (status.success) {
        ServerActions.performKeepAliveSuccess.defer(server);
      } else {
        logger.error('perform keep-alive', server.name, status.errorText);
        ServerActions.performKeepAliveError.defer(server);
      }
    });
    return server;
  }

  performKeepAliveSuccess(server: KZWEB2.Server) {
    return server;
  }

  performKeepAliveError(server: KZWEB2.Server) {
    return server;
  }

  /** Asks whether the session still holds. */
  checkSession(server: KZWEB2.Server) {
    logger.info('Checking session for server', server.name);
    server.checkSession((status, isValid) => {
      if (status.success && isValid) {
        logger.info('Session check succeeded for server', server.name);
        ServerActions.checkSessionSuccess.defer(server, true);
      } else {
        logger.error('Session check failed for server', server.name, status.errorText);
        ServerActions.checkSessionError.defer(server, false);
      }
    });
    return server;
  }

  checkSessionSuccess(server: KZWEB2.Server, status: boolean): CheckedSession {
    return { server, status };
  }

  checkSessionError(server: KZWEB2.Server, status: boolean): CheckedSession {
    return { server, status };
  }
}

const ServerActions = appFlux.createActions(ServerActionSet, 'ServerActions');
export default ServerActions;

/** Not `server.logout`, which changes the recorder's record when the answer comes: by then a new log-in may hold. */
async function endSession(server: KZWEB2.Server): Promise<void> {
  const query = new URLSearchParams({ s: server.sessionId });
  const reply = await fetch(`${server.service.url()}${KZWEB2.urls.logout}?${query}`).catch(() => undefined);
  if (reply?.status === 200) return ServerActions.performLogoutSuccess.defer(server);
  const reason = reply?.ok ? `${reply.status} : ${reply.statusText}` : 'An error has occured.';
  logger.error('perform logout', server.name, reason);
  ServerActions.performLogoutError.defer(server);
}
