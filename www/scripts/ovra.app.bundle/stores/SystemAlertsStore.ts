import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import SystemAlertsActions, { type NewConfigAlert } from '../actions/SystemAlertsActions';
import { appFlux } from '../libs/appFlux';
import { getServerKey, getServiceKey } from '../libs/StoreUtils';
import type { ConfigAlert, ConfigAlertError } from '../types/ConfigAlert';
import type { StoredDocument } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  document: StoredDocument;
  /** One for each web service, this run's only. */
  configAlerts: readonly ConfigAlert[];
};

/** What the user should know about the system itself. */
class SystemAlertsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { document: {}, configAlerts: [] },
      SystemAlertsStoreModel.storageKey,
      SystemAlertsActions.loadStorageData,
    );
    this.bindListeners({
      onAddConfigAlert: SystemAlertsActions.addConfigAlert,
      onDisableServer: ServerActions.disableServer,
    });
    this.bindListeners({ onServiceEnd: ServiceActions.disableService });
    this.bindListeners({ onServiceEnd: ServiceActions.deleteService });
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ document });
  }

  onAddConfigAlert({ service, server, description }: NewConfigAlert) {
    const { configAlerts } = this.state;
    const key = getServiceKey(service);
    const known = configAlerts.find((alert) => getServiceKey(alert.service) === key);
    const others = (known?.errors ?? []).filter((error) => sourceOf(error) !== sourceOf({ server }));
    const alert = { service, errors: [...others, { server, description }] };
    this.setState({
      configAlerts: known
        ? configAlerts.map((old) => (old === known ? alert : old))
        : [...configAlerts, alert],
    });
  }

  onDisableServer(server: KZWEB2.Server) {
    const isOwn = (error: ConfigAlertError) => sourceOf(error) === getServerKey(server);
    const { configAlerts } = this.state;
    if (!configAlerts.some(({ errors }) => errors.some(isOwn))) return this.preventChange();
    const others = configAlerts.map((alert) => ({
      ...alert,
      errors: alert.errors.filter((error) => !isOwn(error)),
    }));
    this.setState({ configAlerts: others.filter(({ errors }) => errors.length > 0) });
  }

  /** What went wrong counts no longer. If it still does, the next start tells anew. */
  onServiceEnd(service: KZWEB2.Service) {
    const key = getServiceKey(service);
    const configAlerts = this.state.configAlerts.filter((alert) => getServiceKey(alert.service) !== key);
    if (configAlerts.length === this.state.configAlerts.length) return this.preventChange();
    this.setState({ configAlerts });
  }

  static readonly storageKey = 'systemAlerts';

  static toStorageData(): StoredDocument {
    return SystemAlertsStore.getState().document;
  }

  static toExportData(): StoredDocument {
    return SystemAlertsStore.toStorageData();
  }

  static getConfigAlerts(): readonly ConfigAlert[] {
    return SystemAlertsStore.getState().configAlerts;
  }

  /** So far there are configuration alerts only, which always count. The user can leave out the other two kinds. */
  static getNumberOfAlerts(_includeOutOfDateWebServiceAlerts = true, _includeWhatsNewAlerts = true): number {
    return SystemAlertsStore.getConfigAlerts().length;
  }
}

const sourceOf = ({ server }: Pick<ConfigAlertError, 'server'>) => server && getServerKey(server);

const SystemAlertsStore = appFlux.createStore(SystemAlertsStoreModel, 'SystemAlertsStore');
export default SystemAlertsStore;
