import ApplicationActions from '../../actions/ApplicationActions';
import ArchiveActions from '../../actions/ArchiveActions';
import CameraActions from '../../actions/CameraActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HistoryActions from '../../actions/HistoryActions';
import PanelActions from '../../actions/PanelActions';
import PermissionsActions from '../../actions/PermissionsActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import SettingsActions from '../../actions/SettingsActions';
import SystemAlertsActions from '../../actions/SystemAlertsActions';
import TourActions from '../../actions/TourActions';
import UiStateActions from '../../actions/UiStateActions';
import VideoPushActions from '../../actions/VideoPushActions';
import ViewActions from '../../actions/ViewActions';
import type { ActionReference } from '../../libs/appFlux';
import ApplicationStore from '../../stores/ApplicationStore';
import ArchiveStore from '../../stores/ArchiveStore';
import CameraStore from '../../stores/CameraStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import HistoryStore from '../../stores/HistoryStore';
import PanelStore from '../../stores/PanelStore';
import PermissionsStore from '../../stores/PermissionsStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import SettingsStore from '../../stores/SettingsStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import TourStore from '../../stores/TourStore';
import UiStateStore from '../../stores/UiStateStore';
import VideoPushStore from '../../stores/VideoPushStore';
import ViewStore from '../../stores/ViewStore';
import type { StoredDocument } from '../../types/StoredDocument';

type PersistedStore = {
  readonly storageKey: string;
  listen(callback: () => void): () => void;
  toStorageData(): object;
  toExportData(includeCredentials?: boolean): object;
};

export type StorageEntry = {
  /** The name of the store's document in local storage, and of its part in a backup: never change one. */
  readonly key: string;
  readonly store: PersistedStore;
  readonly action: { loadStorageData(document: StoredDocument): void };
  /**
   * For a large document, which recorders change as well as the user: after any other action it is written within a
   * minute, and only if the store gives another one than before.
   */
  readonly writeAtOnceAfter?: readonly ActionReference[];
  /** Members that recorders send again. Where there is no room, they give way to all else, the first one first. */
  readonly sentAgain?: readonly string[];
  /** Ends the writing of the store's document. */
  handler?: () => void;
};

const entry = (store: PersistedStore, action: StorageEntry['action']): StorageEntry => ({
  key: store.storageKey,
  store,
  action,
});

/** Every store that outlives a run, in the order in which they are loaded. */
export const STORAGE_KEYS: readonly StorageEntry[] = [
  entry(ApplicationStore, ApplicationActions),
  entry(HistoryStore, HistoryActions),
  entry(PanelStore, PanelActions),
  entry(ServerStore, ServerActions),
  entry(ServiceStore, ServiceActions),
  entry(PermissionsStore, PermissionsActions),
  entry(UiStateStore, UiStateActions),
  {
    ...entry(CameraStore, CameraActions),
    sentAgain: ['osd', 'archiveCameras'],
    writeAtOnceAfter: [
      CameraActions.setPtzSpeed,
      CameraActions.setDigitalPtzSpeed,
      ServiceActions.deleteService,
      ApplicationActions.resetAllData,
      ApplicationActions.setRunState,
    ],
  },
  entry(ArchiveStore, ArchiveActions),
  entry(SearchSelectionStore, SearchSelectionActions),
  entry(ViewStore, ViewActions),
  entry(TourStore, TourActions),
  entry(SecurityIntegrationsStore, SecurityIntegrationsActions),
  entry(EventMonitoringStore, EventMonitoringActions),
  entry(PushNotificationsStore, PushNotificationsActions),
  entry(SystemAlertsStore, SystemAlertsActions),
  entry(VideoPushStore, VideoPushActions),
  entry(SettingsStore, SettingsActions),
];

/** These say what is on the panels, and which items the lists show. In a desktop browser, each window has its own. */
export const OF_WINDOW: readonly string[] = [PanelStore, TourStore, EventMonitoringStore, UiStateStore].map(
  ({ storageKey }) => storageKey,
);

/** Each member that recorders send again, in the order in which they give way. */
export const SENT_AGAIN = STORAGE_KEYS.flatMap(({ key, sentAgain = [] }) =>
  sentAgain.map((name) => ({ key, name })),
);
