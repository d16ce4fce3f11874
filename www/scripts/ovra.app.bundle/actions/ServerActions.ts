import * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { type ServerLoginType, ServerLoginTypes } from '../types/ServerLoginTypes';
import type { StoredDocument } from '../types/StoredDocument';
import { getServerKey } from '../types/StoreUtils';
import { endSession } from './endSession';
import { announceLogout } from './farewells';
import { type Renewal, reportList } from './listings';
import { unlessSessionChanged } from './outdatedCalls';
import { stopMoves } from './ptzMoves';
import { allowLoginAgain, sendUnlessRefused } from './refusedLogins';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('ServerActions');

export type ServerLogin = { server: KZWEB2.Server; loginType: ServerLoginType };
export type ServerLoginRequest = ServerLogin & { username: string; password: string };
/** There is no status when nothing was sent, since the log-in type was none of the known ones. */
export type FailedServerLogin = ServerLogin & { status?: KZWEB2.ResponseStatus };
export type FetchedCameras = { server: KZWEB2.Server; cameras: readonly KZWEB2.Camera[] };
export type FetchedAudioDevices = { server: KZWEB2.Server; audioDevices: readonly KZWEB2.AudioDevice[] };
export type StatusRequest = { server: KZWEB2.Server; items: readonly object[] };
export type FetchedStatus = {
  server: KZWEB2.Server;
  status: KZWEB2.Status;
  /** Not where it was asked for triggers alone, or where something newer is known of the cameras. */
  tellsCameras: boolean;
};
/** `status` says whether the session still holds. */
export type CheckedSession = { server: KZWEB2.Server; status: boolean };
/** `isLost` tells whether the recorder has said so, rather than nothing. */
export type FailedCheck = CheckedSession & { isLost: boolean };

/** How the user wants to log in to a recorder. An empty password leaves the stored one as it is. */
export type ServerSettings = ServerLoginRequest;

/** What is done with one recorder: whether it is in use, its log-in, and what it holds. */
class ServerActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** The user's wish to connect, which gives a refused password another try. */
  enableServer(server: KZWEB2.Server) {
    allowLoginAgain(server);
    return server;
  }

  disableServer(server: KZWEB2.Server) {
    return server;
  }

  /** Ends the connection to a recorder that stays in use: `enableServer` makes it anew, with another log-in. */
  disconnectServer(server: KZWEB2.Server) {
    return server;
  }

  /**
   * Takes leave of a recorder that its web service lists no longer. What the user has set for it stays: should it come back, it is
   * connected as it was. A log-in that was refused meanwhile says nothing of its password.
   */
  dropServer(server: KZWEB2.Server) {
    allowLoginAgain(server);
    return server;
  }

  /**
   * Tells that somebody else is going to log in to recorders, given by their keys. It goes before all that ends the present log-in:
   * without that, nothing can be ended that is its user's.
   */
  changeUser(serverKeys: readonly string[]) {
    return serverKeys;
  }

  updateServerSettings(settings: ServerSettings) {
    allowLoginAgain(settings.server);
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
    const { performLoginSuccess, performLoginError } = ServerActions;
    const report = reportOutcome(
      logger,
      'perform login',
      server,
      () => performLoginSuccess(server, loginType),
      // One that was lost in a dead spot may fail long after the next one has succeeded.
      unlessSessionChanged(server, (_server, status) => performLoginError(server, loginType, status)),
    );
    switch (loginType) {
      case ServerLoginTypes.explicit:
      case ServerLoginTypes.serviceDefault:
        sendUnlessRefused(
          server,
          { username, password },
          (done) => server.login(done, username, password),
          report,
        );
        break;
      case ServerLoginTypes.auto:
        sendUnlessRefused(
          server,
          { username: '', password: '' }, // the web service keeps them
          (done) => server.loginStoredCredentials(done),
          report,
        );
        break;
      case ServerLoginTypes.none:
        report(new KZWEB2.ResponseStatus(true));
        break;
      default:
        logger.error('perform login', 'invalid login type', loginType);
        performLoginError.defer(server, loginType);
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

  /** All calls count as never made. For the application's own new attempts, where `enableServer` is the user's. */
  forgetCalls(server: KZWEB2.Server) {
    return server;
  }

  /** Tells the recorder that the session is over. The stores forget it without waiting for the answer. */
  performLogout(server: KZWEB2.Server, loginType: ServerLoginType): ServerLogin {
    const { performLogoutSuccess, performLogoutError } = ServerActions;
    stopMoves(getServerKey(server));
    announceLogout(getServerKey(server));
    switch (loginType) {
      case ServerLoginTypes.explicit:
      case ServerLoginTypes.serviceDefault:
      case ServerLoginTypes.auto:
        endSession(
          server,
          reportOutcome(logger, 'perform logout', server, performLogoutSuccess, performLogoutError),
        );
        break;
      case ServerLoginTypes.none:
        performLogoutSuccess.defer(server);
        break;
      default:
        logger.error('perform logout', 'invalid login type', loginType);
        performLogoutError.defer(server);
    }
    return { server, loginType };
  }

  performLogoutSuccess(server: KZWEB2.Server) {
    return server;
  }

  performLogoutError(server: KZWEB2.Server) {
    return server;
  }

  fetchCameras(server: KZWEB2.Server, renewal?: Renewal) {
    const report = reportList(ServerActions, 'fetchCameras', server, renewal);
    server.getCameras(report, true);
    return renewal ? undefined : server;
  }

  fetchCamerasSuccess(server: KZWEB2.Server, cameras: readonly KZWEB2.Camera[]): FetchedCameras {
    return { server, cameras };
  }

  fetchCamerasError(server: KZWEB2.Server) {
    return server;
  }

  fetchAudioDevices(server: KZWEB2.Server, renewal?: Renewal) {
    const report = reportList(ServerActions, 'fetchAudioDevices', server, renewal);
    server.getAudioDevices(report);
    return renewal ? undefined : server;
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

  /** `actions/fetchStatus.ts` is asking a recorder. */
  fetchStatus(server: KZWEB2.Server, items: readonly object[]): StatusRequest {
    return { server, items };
  }

  fetchStatusSuccess(server: KZWEB2.Server, status: KZWEB2.Status, tellsCameras = true): FetchedStatus {
    return { server, status, tellsCameras };
  }

  fetchStatusError(server: KZWEB2.Server) {
    return server;
  }

  /** Asks the web service to keep the session open. */
  performKeepAlive(server: KZWEB2.Server) {
    const { performKeepAliveSuccess, performKeepAliveError } = ServerActions;
    const report = reportOutcome(
      logger,
      'perform keep-alive',
      server,
      performKeepAliveSuccess,
      performKeepAliveError,
    );
    server.notifyUse(unlessSessionChanged(server, report));
    return server;
  }

  performKeepAliveSuccess(server: KZWEB2.Server) {
    return server;
  }

  performKeepAliveError(server: KZWEB2.Server) {
    return server;
  }

  /** Asks whether the session still holds, unless that is being asked: nothing may pile up behind a silent recorder. */
  checkSession(server: KZWEB2.Server) {
    const session = `${server.service.url()} ${server.sessionId}`; // what was asked at an earlier address may be lost
    if (checkedSessions.get(server) === session) return undefined;
    checkedSessions.set(server, session);
    logger.info('Checking session for server', server.name);
    const { checkSessionSuccess, checkSessionError } = ServerActions;
    const report = reportOutcome(
      logger,
      'Session check failed for server',
      server,
      () => {
        logger.info('Session check succeeded for server', server.name);
        checkSessionSuccess(server, true);
      },
      (_server, status) => checkSessionError(server, false, status === sessionEnded || isRefusal(status)),
    );
    // The web service succeeds in saying that the session has ended, too. A recorder that is open to all may have none.
    const take = unlessSessionChanged(server, report);
    server.checkSession((status, isValid) => {
      if (checkedSessions.get(server) === session) checkedSessions.delete(server);
      take(isValid === false && server.isLoggedIn() ? sessionEnded : status);
    });
    return server;
  }

  checkSessionSuccess(server: KZWEB2.Server, status: boolean): CheckedSession {
    return { server, status };
  }

  checkSessionError(server: KZWEB2.Server, status: boolean, isLost = true): FailedCheck {
    return { server, status, isLost };
  }
}

const ServerActions = appFlux.createActions(ServerActionSet, 'ServerActions');
export default ServerActions;

const sessionEnded = new KZWEB2.ResponseStatus(false, 'The session has ended.');

/** Those that are being checked, by their recorders. */
const checkedSessions = new WeakMap<KZWEB2.Server, string>();
