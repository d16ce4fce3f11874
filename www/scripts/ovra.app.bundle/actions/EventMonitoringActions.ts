import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import type { StoredDocument } from '../types/StoredDocument';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('EventMonitoringActions');

export type FetchedProfiles = { server: KZWEB2.Server; profiles: readonly KZWEB2.EventMonitorProfile[] };

/** What can happen to event-monitoring profiles. */
class EventMonitoringActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  setActiveProfile(profile: KZWEB2.EventMonitorProfile) {
    return profile;
  }

  /** Pauses the active profile, or lets it go on. */
  setPlaying(isPlaying: boolean) {
    return isPlaying;
  }

  fetchProfiles(server: KZWEB2.Server) {
    const { fetchProfilesSuccess, fetchProfilesError } = EventMonitoringActions;
    const report = reportOutcome(logger, 'fetch profiles', server, fetchProfilesSuccess, fetchProfilesError);
    server.service.getEventMonitorProfiles(report, [server]);
    return server;
  }

  fetchProfilesSuccess(
    server: KZWEB2.Server,
    profiles: readonly KZWEB2.EventMonitorProfile[],
  ): FetchedProfiles {
    return { server, profiles };
  }

  fetchProfilesError(server: KZWEB2.Server) {
    return server;
  }
}

const EventMonitoringActions = appFlux.createActions(EventMonitoringActionSet, 'EventMonitoringActions');
export default EventMonitoringActions;
