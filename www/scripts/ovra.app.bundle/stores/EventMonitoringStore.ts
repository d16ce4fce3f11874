import type * as KZWEB2 from '../../api-v2';
import EventMonitoringActions, { type FetchedProfiles } from '../actions/EventMonitoringActions';
import { appFlux } from '../libs/appFlux';
import { type StoredDocument, textIn } from '../types/StoredDocument';
import { getServerKey, isServerKeyForService } from '../types/StoreUtils';
import { forgetWithOwner } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  /** By server key. */
  profiles: Readonly<Record<string, readonly KZWEB2.EventMonitorProfile[]>>;
  activeProfileName?: string;
};

/** The event-monitoring profiles, and the one in use. */
class EventMonitoringStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super({ profiles: {} }, EventMonitoringStoreModel.storageKey, EventMonitoringActions.loadStorageData);
    this.bindListeners({
      onFetchProfilesSuccess: EventMonitoringActions.fetchProfilesSuccess,
      onSetActiveProfile: EventMonitoringActions.setActiveProfile,
    });
    forgetWithOwner(this, 'profiles');
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ activeProfileName: textIn(document, 'activeProfileName') || undefined });
  }

  onFetchProfilesSuccess({ server, profiles }: FetchedProfiles) {
    this.setState({ profiles: { ...this.state.profiles, [getServerKey(server)]: profiles } });
  }

  onSetActiveProfile({ name }: KZWEB2.EventMonitorProfile) {
    this.setState({ activeProfileName: name });
  }

  static readonly storageKey = 'eventMonitoring';
  static toStorageData(): StoredDocument {
    return {
      activeProfileName: EventMonitoringStore.getActiveProfileName(),
    };
  }

  static toExportData(): StoredDocument {
    return EventMonitoringStore.toStorageData();
  }

  static getProfile(name: string, service?: KZWEB2.Service): KZWEB2.EventMonitorProfile | undefined {
    return Object.entries(EventMonitoringStore.getState().profiles)
      .flatMap(([key, profiles]) => (service && isServerKeyForService(key, service) ? profiles : []))
      .find((profile) => profile.name === name);
  }

  static getActiveProfileName(): string | undefined {
    return EventMonitoringStore.getState().activeProfileName;
  }

  /** Nothing while no recorder has reported a profile of the active name. */
  static getActiveProfile(): KZWEB2.EventMonitorProfile | undefined {
    const { profiles, activeProfileName } = EventMonitoringStore.getState();
    return Object.values(profiles)
      .flat()
      .find(({ name }) => name === activeProfileName);
  }

  /** The event that the active profile is showing. No events are received yet. */
  static getActiveEvent(): KZWEB2.EventMonitorLinkEvent | undefined {
    return undefined;
  }
}

const EventMonitoringStore = appFlux.createStore(EventMonitoringStoreModel, 'EventMonitoringStore');
export default EventMonitoringStore;
