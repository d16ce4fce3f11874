import PushNotificationsActions from '../actions/PushNotificationsActions';
import { appFlux } from '../libs/appFlux';
import { AnalyticSubscription } from '../libs/push/AnalyticSubscription';
import { EventMonitorSubscription } from '../libs/push/EventMonitorSubscription';
import type { Subscription } from '../libs/push/Subscription';
import type { PushRegistration } from '../types/PushNotificationTypes';
import type { StoredDocument } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  enabled: boolean;
  /** The latest failure that the user has yet to hear of, untranslated. */
  errors: string;
  registration?: PushRegistration;
  /** By subscription key. */
  subscriptions: Readonly<Record<string, Subscription>>;
};

/** What this device is notified of. */
class PushNotificationsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { enabled: false, errors: '', subscriptions: {} },
      PushNotificationsStoreModel.storageKey,
      PushNotificationsActions.loadStorageData,
    );
    this.bindListeners({
      onSetEnabled: PushNotificationsActions.setEnabled,
      onSetDeviceRegistration: PushNotificationsActions.setDeviceRegistration,
      onClearErrors: PushNotificationsActions.clearErrors,
    });
  }

  onLoadStorageData(_document: StoredDocument) {
    this.preventChange();
  }

  onSetEnabled(enabled: boolean) {
    this.setState({ enabled });
  }

  onSetDeviceRegistration(registration: PushRegistration) {
    this.setState({ registration });
  }

  onClearErrors() {
    this.setState({ errors: '' });
  }

  static readonly storageKey = 'pushNotifications';

  static toStorageData(): StoredDocument {
    return {};
  }

  static toExportData(): StoredDocument {
    return {};
  }

  /** Whether this device can be notified at all. */
  static getEnabled(): boolean {
    return PushNotificationsStore.getState().enabled;
  }

  static getErrors(): string {
    return PushNotificationsStore.getState().errors;
  }

  static getActiveSubscriptions(): readonly Subscription[] {
    return listSubscriptions().filter((subscription) => subscription.getActive());
  }

  /** Also those that the web service has yet to confirm. */
  static getEventMonitorSubscriptions(): readonly EventMonitorSubscription[] {
    return listSubscriptions().filter((subscription) => subscription instanceof EventMonitorSubscription);
  }

  /** Also those that the web service has yet to confirm. */
  static getAnalyticSubscriptions(): readonly AnalyticSubscription[] {
    return listSubscriptions().filter((subscription) => subscription instanceof AnalyticSubscription);
  }
}

const PushNotificationsStore = appFlux.createStore(PushNotificationsStoreModel, 'PushNotificationsStore');
export default PushNotificationsStore;

const listSubscriptions = () => Object.values(PushNotificationsStore.getState().subscriptions);
