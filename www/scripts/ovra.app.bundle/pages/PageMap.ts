import type { ComponentType } from 'react';
import type { IconName } from '../common/icons/iconNameMap';
import { type PageType, PageTypes } from '../libs/PageTypes';
import { Permission, type PermissionFlag } from '../types/Permission';
import { SplashScreenPage } from './splashscreen/SplashScreenPage';

export type DrawerHeading = (typeof PageTypes)['liveviews' | 'interactions' | 'other'];

export type PageEntry = {
  /** Loads the page's component. It is asked when the page is first opened. */
  item: () => Promise<ComponentType>;
  /** Set where the page stands in the navigation drawer, in the order of this table. */
  drawer?: {
    /** Untranslated. */
    name: string;
    icon: IconName;
    /** Without one, everybody sees the entry. */
    permissions?: PermissionFlag;
    heading?: DrawerHeading;
  };
};

const settingsPages = () => import('./settings/SettingsPages');
const serversPage = async () => (await import('./servers/ServersPage')).ServersPage;

/** The ids for which the router opens no page. */
type WithoutPage =
  | 'start'
  | 'liveFocus'
  | 'searchFocus'
  | 'videoPushFocus'
  | 'externalAuthPage'
  | 'defaultLoginPage'
  | DrawerHeading;

/** Every page. The router and the navigation drawer both read this table. */
export const PageMap: Readonly<Partial<Record<PageType, PageEntry>>> = {
  [PageTypes.splashScreen]: { item: async () => SplashScreenPage },
  [PageTypes.serverStartPage]: {
    item: async () => (await import('./servers/add/ServerStartPage')).ServerStartPage,
  },
  [PageTypes.live]: {
    item: async () => (await import('./live/LivePage')).LivePage,
    drawer: { name: KZ.N_('Live'), icon: 'video', permissions: Permission.live.base },
  },
  [PageTypes.layouts]: {
    item: async () => (await import('./layouts/LayoutsPage')).LayoutsPage,
  },
  [PageTypes.cameras]: {
    item: async () => (await import('./cameras/CamerasPage')).CamerasPage,
    drawer: { name: KZ.N_('Cameras'), icon: 'ptzCamera', permissions: Permission.live.cameras },
  },
  [PageTypes.liveFocusPtzPresets]: {
    item: async () => (await import('./ptzPresets/PtzPresetsPage')).LiveFocusPtzPresetsPage,
  },
  [PageTypes.videoPushFocusPtzPresets]: {
    item: async () => (await import('./ptzPresets/PtzPresetsPage')).VideoPushFocusPtzPresetsPage,
  },
  [PageTypes.cameraDetails]: {
    item: async () => (await import('./cameraDetails/CameraDetailsPage')).CameraDetailsPage,
  },
  [PageTypes.cameraDetailsDisplay]: {
    item: async () => (await import('./cameraDetails/CameraDisplaySettingsPage')).CameraDisplaySettingsPage,
  },
  [PageTypes.videoPush]: {
    item: async () => (await import('./videoPush/VideoPushPage')).VideoPushPage,
  },
  [PageTypes.videoPushTargetList]: {
    item: async () => (await import('./videoPushTargets/VideoPushTargetsPage')).VideoPushTargetsPage,
  },
  [PageTypes.searchSelection]: {
    item: async () => (await import('./searchSelection/SearchSelectionPage')).SearchSelectionPage,
    drawer: { name: KZ.N_('Search'), icon: 'search', permissions: Permission.search.base },
  },
  [PageTypes.searchCameras]: {
    item: async () => (await import('./searchCameras/SearchCamerasPage')).SearchCamerasPage,
  },
  [PageTypes.searchAudioDevices]: {
    item: async () => (await import('./searchAudioDevices/SearchAudioDevicesPage')).SearchAudioDevicesPage,
  },
  [PageTypes.previousSearches]: {
    item: async () => (await import('./previousSearches/PreviousSearchesPage')).PreviousSearchesPage,
  },
  [PageTypes.search]: { item: async () => (await import('./search/SearchPage')).SearchPage },
  [PageTypes.searchFocusPtzPresets]: {
    item: async () => (await import('./ptzPresets/PtzPresetsPage')).SearchFocusPtzPresetsPage,
  },
  [PageTypes.listSearch]: {
    item: async () => (await import('./listSearch/ListSearchPage')).ListSearchPage,
  },
  [PageTypes.views]: {
    item: async () => (await import('./views/ViewsPage')).ViewsPage,
    drawer: {
      name: KZ.N_('Views'),
      icon: 'layouts',
      permissions: Permission.live.views,
      heading: PageTypes.liveviews,
    },
  },
  [PageTypes.tours]: {
    item: async () => (await import('./tours/ToursPage')).ToursPage,
    drawer: {
      name: KZ.N_('Tours'),
      icon: 'liveTour',
      permissions: Permission.live.views,
      heading: PageTypes.liveviews,
    },
  },
  [PageTypes.groups]: {
    item: async () => (await import('./groups/GroupsPage')).GroupsPage,
    drawer: {
      name: KZ.N_('Groups'),
      icon: 'folder',
      permissions: Permission.live.groups,
      heading: PageTypes.liveviews,
    },
  },
  [PageTypes.editView]: { item: async () => (await import('./editView/EditViewPage')).EditViewPage },
  [PageTypes.editViewLayoutSelect]: {
    item: async () => (await import('./editView/LayoutSelectPage')).LayoutSelectPage,
  },
  [PageTypes.editViewAudioSelect]: {
    item: async () => (await import('./editView/AudioSelectPage')).AudioSelectPage,
  },
  [PageTypes.editViewCameraSelect]: {
    item: async () => (await import('./editView/CameraSelectPage')).CameraSelectPage,
  },
  [PageTypes.audioDevices]: {
    item: async () => (await import('./audioDevices/AudioDevicesPage')).AudioDevicesPage,
    drawer: {
      name: KZ.N_('Audio Devices'),
      icon: 'speakerOn',
      permissions: Permission.live.base,
      heading: PageTypes.interactions,
    },
  },
  [PageTypes.audioDevice]: {
    item: async () => (await import('./audioDevice/AudioDevicePage')).AudioDevicePage,
  },
  [PageTypes.softTriggers]: {
    item: async () => (await import('./softTriggers/SoftTriggersPage')).SoftTriggersPage,
    drawer: {
      name: KZ.N_('Soft Triggers'),
      icon: 'toggleOn',
      permissions: Permission.live.cameras,
      heading: PageTypes.interactions,
    },
  },
  [PageTypes.doors]: {
    item: async () => (await import('./doors/DoorsPage')).DoorsPage,
    drawer: {
      name: KZ.N_('Doors'),
      icon: 'door',
      permissions: Permission.live.cameras,
      heading: PageTypes.interactions,
    },
  },
  [PageTypes.door]: { item: async () => (await import('./door/DoorPage')).DoorPage },
  [PageTypes.partitions]: {
    item: async () => (await import('./partitions/PartitionsPage')).PartitionsPage,
    drawer: {
      name: KZ.N_('Partitions'),
      icon: 'partition',
      permissions: Permission.live.cameras,
      heading: PageTypes.interactions,
    },
  },
  [PageTypes.partition]: {
    item: async () => (await import('./partition/PartitionPage')).PartitionPage,
  },
  [PageTypes.zone]: { item: async () => (await import('./zone/ZonePage')).ZonePage },
  [PageTypes.eventMonitoringProfiles]: {
    item: async () => (await import('./eventProfiles/EventMonitorProfilesPage')).EventMonitorProfilesPage,
    drawer: {
      name: KZ.N_('Events'),
      icon: 'eventMonitoring',
      permissions: Permission.live.eventMonitor,
      heading: PageTypes.interactions,
    },
  },
  [PageTypes.eventMonitoringEvents]: {
    item: async () => (await import('./events/EventMonitorEventsPage')).EventMonitorEventsPage,
  },
  [PageTypes.analyticRuleEvent]: {
    item: async () => (await import('./analyticRuleEvent/AnalyticRuleEventPage')).AnalyticRuleEventPage,
  },
  [PageTypes.pushNotifyProfiles]: {
    item: async () => (await import('./pushSubscriptions/PushNotifyProfilesPage')).PushNotifyProfilesPage,
  },
  [PageTypes.pushNotifyRules]: {
    item: async () => (await import('./pushSubscriptions/PushNotifyRulesPage')).PushNotifyRulesPage,
  },
  [PageTypes.configuration]: {
    item: async () => (await import('./configuration/ConfigurationPage')).ConfigurationPage,
    drawer: { name: KZ.N_('Configuration'), icon: 'cameraSettings', heading: PageTypes.other },
  },
  [PageTypes.camerasettingspage]: { item: async () => (await settingsPages()).CameraSettingsPage },
  [PageTypes.pushnotificationsettingspage]: {
    item: async () => (await settingsPages()).PushNotificationsSettingsPage,
  },
  [PageTypes.securityintegrationssettingspage]: {
    item: async () => (await settingsPages()).SecurityIntegrationsSettingsPage,
  },
  [PageTypes.videopushsettingspage]: { item: async () => (await settingsPages()).VideoPushSettingsPage },
  [PageTypes.applicationsettingspage]: { item: async () => (await settingsPages()).ApplicationSettingsPage },
  [PageTypes.systemsettingspage]: { item: async () => (await settingsPages()).SystemSettingsPage },
  [PageTypes.settings]: { item: async () => (await settingsPages()).SettingsPage },
  [PageTypes.advancedSettings]: { item: async () => (await settingsPages()).AdvancedSettingsPage },
  [PageTypes.aboutsettingspage]: {
    item: async () => (await import('./about/AboutSettingsPage')).AboutSettingsPage,
    drawer: { name: KZ.N_('About'), icon: 'info', heading: PageTypes.other },
  },
  [PageTypes.licenses]: { item: async () => (await import('./licenses/LicensesPage')).LicensesPage },
  [PageTypes.license]: { item: async () => (await import('./licenses/LicensePage')).LicensePage },
  [PageTypes.eula]: { item: async () => (await import('./eula/EulaPage')).EulaPage },
  [PageTypes.systemAlerts]: {
    item: async () => (await import('./systemAlerts/SystemAlertsPage')).SystemAlertsPage,
  },
  [PageTypes.servers]: { item: serversPage },
  [PageTypes.serversettingspage]: { item: serversPage },
  [PageTypes.serverDetails]: {
    item: async () => (await import('./servers/details/ServerDetailsPage')).ServerDetailsPage,
  },
  [PageTypes.serverDetailsLoginEdit]: {
    item: async () => (await import('./servers/login/ServerDetailsLoginEditPage')).ServerDetailsLoginEditPage,
  },
  [PageTypes.serverAdd]: {
    item: async () => (await import('./servers/add/AddServerPage')).AddServerPage,
  },
} satisfies Record<Exclude<PageType, WithoutPage>, PageEntry>;
