import type * as KZWEB2 from '../../../api-v2';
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
import APIFetchStore, { type CallReference } from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import { isLoggedIn } from '../../stores/aggregators/Server';
import PermissionsStore from '../../stores/PermissionsStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { APIFetchState } from '../../types/APIFetchState';
import { Permission, type PermissionFlag } from '../../types/Permission';
import type { Source } from '../../types/Source';
import { getServerKey } from '../../types/StoreUtils';
import type { QueuedItem } from '../queue/SequenceQueueItem';
import { type Call, createInitStep } from './createInitStep';
import { createLogin } from './createLogin';

/*
 * The steps that bring up a recorder. Several queues may hold the same step: whichever comes first does the work.
 */

/** Milliseconds: a recorder may have to ask a directory elsewhere. */
export const LOGIN_TIMEOUT = 30_000;

export const establishSession = (server: KZWEB2.Server) =>
  createInitStep(server, ServerActions.performLogin, createLogin(server), {
    description: KZ._('{0} - Establishing session'),
    timeout: LOGIN_TIMEOUT,
    isWanted() {
      const state = APIFetchStore.getAPIFetchState(server, ServerActions.performLogin);
      return ServerStore.isEnabled(server) && (state === undefined || state === APIFetchState.error);
    },
    explain: () => (hasRefusedLogin(server) ? undefined : KZ._('An error occurred while logging in.')),
  });

/** Logs in anew, whether or not the session still holds. */
export const refreshSession = (server: KZWEB2.Server) =>
  createInitStep(server, ServerActions.performLogin, createLogin(server), { timeout: LOGIN_TIMEOUT });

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
  createInitStep(server.service, ServiceActions.fetchResourceKey, [server.service], {
    isWanted: () =>
      server.requiresResourceKey() &&
      !server.service.resourceKey &&
      isLoggedIn(server) &&
      !hasCome(server.service, ServiceActions.fetchResourceKey),
  });

export const getViews = (server: KZWEB2.Server) =>
  createFetch(server, ViewActions.fetchViews, {
    description: KZ._('{0} - Retrieving Views'),
    alert: KZ._('An error occurred while fetching views.'),
    permissions: [Permission.live.views, Permission.search.views],
  });

export const getTours = (server: KZWEB2.Server) =>
  createFetch(server, TourActions.fetchTours, {
    description: KZ._('{0} - Retrieving Tours'),
    alert: KZ._('An error occurred while fetching tours.'),
    permissions: [Permission.live.views, Permission.search.views],
  });

export const getProfiles = (server: KZWEB2.Server) =>
  createFetch(server, EventMonitoringActions.fetchProfiles, {
    description: KZ._('{0} - Retrieving Event Monitor Profiles'),
    alert: KZ._('An error occurred while fetching event monitor profiles.'),
    permissions: [Permission.live.eventMonitor],
    event: 'link',
  });

export const getGroups = (server: KZWEB2.Server) =>
  createFetch(server, GroupsActions.fetchGroups, {
    description: KZ._('{0} - Retrieving Groups'),
    alert: KZ._('An error occurred while fetching groups.'),
    permissions: [Permission.live.groups, Permission.search.groups],
  });

export const getSoftTriggers = (server: KZWEB2.Server) =>
  createFetch(server, SoftTriggerActions.fetchSoftTriggers, {
    description: KZ._('{0} - Retrieving Soft Triggers'),
    alert: KZ._('An error occurred while fetching soft triggers.'),
  });

export const getSecurityIntegrationsDevices = (server: KZWEB2.Server) =>
  createFetch(server, SecurityIntegrationsActions.fetchDevices, {
    description: KZ._('{0} - Retrieving Security Integrations Devices'),
    alert: KZ._('An error occurred while fetching security integrations devices.'),
  });

export const getAnalyticRules = (server: KZWEB2.Server) =>
  createFetch(server, AnalyticActions.fetchAnalyticRules, {
    description: KZ._('{0} - Retrieving Rules'),
    alert: KZ._('An error occurred while fetching analytic rules.'),
    feature: 'KZWEB2.AnalyticRule.pushNotificationSubscribe',
    urgency: { [PageTypes.pushNotifyRules]: 1 },
    event: 'rule',
  });

export const getArchiveTargets = (server: KZWEB2.Server) =>
  createFetch(server, ArchiveActions.fetchArchiveTargets, {
    description: KZ._('{0} - Retrieving Archive Targets'),
    alert: KZ._('An error occurred while fetching archive targets.'),
    feature: 'KZWEB2.ServerConfig.getArchiveTargets',
  });

export const fetchCases = (server: KZWEB2.Server) =>
  createFetch(server, BookmarkingActions.fetchCases, {
    description: KZ._('{0} - Retrieving Cases'),
    alert: KZ._('An error occurred while fetching cases.'),
    permissions: [Permission.search.cases],
  });

/** A priority higher than that of any page. */
const ABOVE_ALL = 3;

type Fetch = {
  description: string;
  alert: string;
  /** One of them is enough; anyone may who is logged in when there are none. */
  permissions?: readonly PermissionFlag[];
  /** What the web service must be able to do, by its name in `ApiSupportVersions`. */
  feature?: string;
  /** The priority on pages that wait for it; 0 on all others. */
  urgency?: Partial<Record<PageType, number>>;
  /** The kind of event that it tells about: it goes first while the user waits for one of which they were notified. */
  event?: AwaitedEvent;
};

/** A step that fetches something of a recorder until it has come, for those who are logged in and may have it. */
function createFetch(
  server: KZWEB2.Server,
  call: Call<[server: KZWEB2.Server]>,
  { description, alert, permissions, feature, urgency, event }: Fetch,
) {
  let hasFailedBefore = false;
  return createInitStep(server, call, [server], {
    description,
    isWanted() {
      hasFailedBefore = APIFetchStore.getAPIFetchState(server, call) === APIFetchState.error;
      return (
        ServerStore.isEnabled(server) &&
        isLoggedIn(server) &&
        !hasCome(server, call) &&
        (!permissions || permissions.some((flag) => hasPermission(server, flag))) &&
        (!feature || ServiceStore.apiMethodSupported(server.service, feature))
      );
    },
    explain: () => (hasFailedBefore ? undefined : alert), // the user may have dismissed it since
    priority: () =>
      event === PushNotificationsStore.getAwaitedEvent()
        ? ABOVE_ALL
        : (urgency?.[ApplicationStore.getCurrentPageInfo().pageId] ?? 0),
  });
}

/** Whether something was fetched, or is about to come. */
function hasCome(source: Source, call: CallReference): boolean {
  const state = APIFetchStore.getAPIFetchState(source, call);
  return state === APIFetchState.success || state === APIFetchState.started;
}

/** Whether a step would do something now. */
export function isWanted(step: QueuedItem): boolean {
  step.onBefore();
  return step.shouldExecute;
}

/** Whether a recorder allows something. None does before the log-in. */
export const hasPermission = (server: KZWEB2.Server, flag: PermissionFlag): boolean =>
  PermissionsStore.getServerPermissions(getServerKey(server))?.hasPermission(flag) ?? false;
