import type { LinkState } from '@brinmoor/chain';
import * as KZWEB2 from '../../../api-v2';
import { getAccess } from '../../../api-v2/permissions/rights';
import AnalyticActions from '../../actions/AnalyticActions';
import ArchiveActions from '../../actions/ArchiveActions';
import BookmarkingActions from '../../actions/BookmarkingActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import GroupsActions from '../../actions/GroupsActions';
import type { AwaitedEvent } from '../../actions/PushNotificationsActions';
import { hasRefusedLogin } from '../../actions/refusedLogins';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import { getCallState, getListState } from '../../stores/aggregators/lists';
import { getServerStatus, isLoggedIn } from '../../stores/aggregators/Server';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { APIFetchState } from '../../types/APIFetchState';
import { type ConnectionType, ConnectionTypes } from '../../types/ConnectionTypes';
import type { Peer } from '../../types/Peer';
import { isAskable } from '../isAskable';
import type { QueuedItem } from '../queue/SequenceQueueItem';
import { type Call, createInitStep } from './createInitStep';
import { createLogin } from './createLogin';

/*
 * The steps that bring up a recorder. Several queues may hold the same step: whichever comes first does the work.
 */

/** Milliseconds: a recorder may have to ask a directory elsewhere. */
export const LOGIN_TIMEOUT = 30_000;

export const establishSession = (server: KZWEB2.Server) =>
  createLink(server, ServerActions.performLogin, createLogin(server), {
    description: KZ._('{0} - Establishing session'),
    alert: KZ._('An error occurred while logging in.'),
    timeout: LOGIN_TIMEOUT,
    getState: () => getLoginState(server),
  });

const WAITING: readonly ConnectionType[] = [
  ConnectionTypes.loginRequired,
  ConnectionTypes.invalidCredentials,
  ConnectionTypes.loginRefused,
];

/** A password that was refused is not sent again. What a recorder let everybody do ends once it is locked. */
function getLoginState(server: KZWEB2.Server): LinkState {
  if (WAITING.includes(getServerStatus(server))) return 'refused';
  const state = getCallState(server, ServerActions.performLogin);
  return state === 'known' && getAccess(server) === 'locked' ? 'failed' : state;
}

export const getCameras = (server: KZWEB2.Server) =>
  createFetch(server, ServerActions.fetchCameras, {
    description: KZ._('{0} - Retrieving Cameras'),
    alert: KZ._('An error occurred while fetching cameras.'),
    urgency: { [PageTypes.views]: 2, [PageTypes.tours]: 2, [PageTypes.groups]: 2, [PageTypes.cameras]: 1 },
  });

export const getAudioDevices = (server: KZWEB2.Server) =>
  createFetch(server, ServerActions.fetchAudioDevices, {
    description: KZ._('{0} - Retrieving Audio Devices'),
    alert: KZ._('An error occurred while fetching audio devices.'),
  });

/**
 * A web service counts as connected without its key. A recorder that is open to all needs it for views, searches and
 * triggers.
 */
export const getLostResourceKey = (server: KZWEB2.Server) =>
  createLink(server.service, ServiceActions.fetchResourceKey, [server.service], {
    getState: () =>
      server.requiresResourceKey() && !server.service.resourceKey && isLoggedIn(server)
        ? getCallState(server.service, ServiceActions.fetchResourceKey)
        : 'notAsked',
  });

export const getViews = (server: KZWEB2.Server) =>
  createFetch(server, ViewActions.fetchViews, {
    description: KZ._('{0} - Retrieving Views'),
    alert: KZ._('An error occurred while fetching views.'),
  });

export const getTours = (server: KZWEB2.Server) =>
  createFetch(server, TourActions.fetchTours, {
    description: KZ._('{0} - Retrieving Tours'),
    alert: KZ._('An error occurred while fetching tours.'),
  });

export const getProfiles = (server: KZWEB2.Server) =>
  createFetch(server, EventMonitoringActions.fetchProfiles, {
    description: KZ._('{0} - Retrieving Event Monitor Profiles'),
    alert: KZ._('An error occurred while fetching event monitor profiles.'),
    event: 'link',
  });

export const getGroups = (server: KZWEB2.Server) =>
  createFetch(server, GroupsActions.fetchGroups, {
    alert: KZ._('An error occurred while fetching groups.'),
  });

export const getSoftTriggers = (server: KZWEB2.Server) =>
  createFetch(server, SoftTriggerActions.fetchSoftTriggers, {
    alert: KZ._('An error occurred while fetching soft triggers.'),
  });

export const getSecurityIntegrationsDevices = (server: KZWEB2.Server) =>
  createFetch(server, SecurityIntegrationsActions.fetchDevices, {
    alert: KZ._('An error occurred while fetching security integrations devices.'),
  });

export const getAnalyticRules = (server: KZWEB2.Server) =>
  createFetch(server, AnalyticActions.fetchAnalyticRules, {
    alert: KZ._('An error occurred while fetching analytic rules.'),
    urgency: { [PageTypes.pushNotifyRules]: 1 },
    event: 'rule',
  });

export const getArchiveTargets = (server: KZWEB2.Server) =>
  createFetch(server, ArchiveActions.fetchArchiveTargets, {
    alert: KZ._('An error occurred while fetching archive targets.'),
  });

export const fetchCases = (server: KZWEB2.Server) =>
  createFetch(server, BookmarkingActions.fetchCases, {
    alert: KZ._('An error occurred while fetching cases.'),
  });

/** A priority higher than that of any page. */
const ABOVE_ALL = 3;

type Fetch = {
  /** For what the start of the application may fetch: nobody would see the others. */
  description?: string;
  alert: string;
  /** The priority on pages that wait for it; 0 on all others. */
  urgency?: Partial<Record<PageType, number>>;
  /** The kind of event that it tells about: it goes first while the user waits for one of which they were notified. */
  event?: AwaitedEvent;
};

/** Fetches something of a recorder, for those who are logged in and may have it. */
const createFetch = (
  server: KZWEB2.Server,
  call: Call<[server: KZWEB2.Server]>,
  { urgency, event, ...texts }: Fetch,
) =>
  createLink(server, call, [server], {
    ...texts,
    getState: () => getListState(server, call),
    priority: () =>
      event === PushNotificationsStore.getAwaitedEvent()
        ? ABOVE_ALL
        : (urgency?.[ApplicationStore.getCurrentPageInfo().pageId] ?? 0),
  });

/** A step that brings one link of the chain from a web service to what its recorders hold. */
export type LinkStep = QueuedItem & {
  /** How far the link has come by now. */
  getState(): LinkState;
  /** Has the step ask as well whether that is back which a list has lacked. */
  lookForLost(): LinkStep;
};

type Link = {
  description?: string;
  alert?: string;
  timeout?: number;
  priority?(): number;
  /** How far the link has come where what it waits for is there. */
  getState(): LinkState;
};

function createLink<Params extends readonly unknown[]>(
  peer: Peer,
  call: Call<Params>,
  params: Params,
  { alert, getState: getOpenState, ...options }: Link,
): LinkStep {
  let hasFailedBefore = false;
  let isLookingForLost = false;
  const getState = () => (canBeAsked(peer) ? getOpenState() : 'notAsked');
  const step = createInitStep(peer, call, params, {
    ...options,
    isWanted() {
      hasFailedBefore = APIFetchStore.getAPIFetchState(peer, call) === APIFetchState.error;
      const state = getState();
      return state === 'failed' || (isLookingForLost && (state === 'doubted' || state === 'missed'));
    },
    // The user may have dismissed it since, and of a refused password they hear elsewhere.
    explain: () => (hasFailedBefore || hasRefusedLogin(peer) ? undefined : alert),
  });
  const lookForLost = () => {
    isLookingForLost = true;
    return link;
  };
  const link: LinkStep = Object.assign(step, { getState, lookForLost });
  return link;
}

const canBeAsked = (peer: Peer) =>
  peer instanceof KZWEB2.Server
    ? ServerStore.isEnabled(peer) && isAskable(peer)
    : ServiceStore.isEnabled(peer);
