import { uniq } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../actions/refusedLogins';
import ServerActions, { type FailedServerLogin, type ServerLogin } from '../actions/ServerActions';
import ServiceActions, {
  type CutOff,
  type FailedExternalAuthLogin,
  type FetchedServers,
  type FetchedVersion,
} from '../actions/ServiceActions';
import SystemAlertsActions, { type NewConfigAlert } from '../actions/SystemAlertsActions';
import { appFlux } from '../libs/appFlux';
import type { AlertTopic, ConfigAlert } from '../types/ConfigAlert';
import type { StoredDocument } from '../types/StoredDocument';
import { getServerKey, getServiceKey, withoutOwners } from '../types/StoreUtils';
import { whenSwitchedOff } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  document: StoredDocument;
  /** The latest of each web service and each recorder in this run, by its key. */
  configErrors: Readonly<Record<string, NewConfigAlert>>;
};

/** What the user should know about the system itself. */
class SystemAlertsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { document: {}, configErrors: {} },
      SystemAlertsStoreModel.storageKey,
      SystemAlertsActions.loadStorageData,
    );
    this.bindListeners({
      onAddConfigAlert: SystemAlertsActions.addConfigAlert,
      onDismissConfigAlert: SystemAlertsActions.dismissConfigAlert,
      onPerformLoginError: ServerActions.performLoginError,
      onPerformExternalAuthLoginError: ServiceActions.performExternalAuthLoginError,
      onPerformLoginSuccess: ServerActions.performLoginSuccess,
      onPerformExternalAuthLoginSuccess: ServiceActions.performExternalAuthLoginSuccess,
      onSetCutOff: ServiceActions.setCutOff,
      onReached: ServiceActions.fetchVersionSuccess,
    });
    this.bindListeners({ onReached: ServiceActions.fetchServersSuccess });
    whenSwitchedOff(this, (ownerKeys) => this.#forget(ownerKeys));
    this.bindAction(ServerActions.disconnectServer, (server) => this.#forget([getServerKey(server)]));
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ document });
  }

  onAddConfigAlert(alert: NewConfigAlert) {
    const key = alert.server ? getServerKey(alert.server) : getServiceKey(alert.service);
    const { [key]: _older, ...others } = this.state.configErrors;
    this.setState({ configErrors: { ...others, [key]: alert } });
  }

  /** A refusal is told here and not by a step, since a refresh or a keep-alive may be the first to meet it. */
  onPerformLoginError({ server, status }: FailedServerLogin) {
    if (!isRefusal(status)) return this.preventChange();
    const description = KZ._('The login was refused. Check the username and the password.');
    this.onAddConfigAlert({ service: server.service, server, description, topic: 'login' });
  }

  onPerformExternalAuthLoginError({ service, status }: FailedExternalAuthLogin) {
    if (!isRefusal(status)) return this.preventChange();
    const description = KZ._('The Tessaly login was refused. Check the username and the password.');
    this.onAddConfigAlert({ service, description, topic: 'login' });
  }

  onPerformLoginSuccess({ server }: ServerLogin) {
    this.#takeBack(getServerKey(server), 'login');
  }

  onPerformExternalAuthLoginSuccess(service: KZWEB2.Service) {
    this.#takeBack(getServiceKey(service), 'login');
  }

  onSetCutOff({ service, isCutOff }: CutOff) {
    if (isCutOff) return this.preventChange();
    this.#takeBack(getServiceKey(service), 'reach');
  }

  onReached({ service }: FetchedVersion | FetchedServers) {
    this.#takeBack(getServiceKey(service), 'reach');
  }

  onDismissConfigAlert({ service }: ConfigAlert) {
    this.#forget([getServiceKey(service)]);
  }

  #takeBack(key: string, topic: AlertTopic) {
    const { [key]: alert, ...others } = this.state.configErrors;
    if (alert?.topic !== topic) return this.preventChange();
    this.setState({ configErrors: others });
  }

  /** What went wrong counts no longer. If it still does, the next start tells anew. */
  #forget(ownerKeys: readonly string[]) {
    this.setState({ configErrors: withoutOwners(this.state.configErrors, ...ownerKeys) });
  }

  static readonly storageKey = 'systemAlerts';

  static toStorageData(): StoredDocument {
    return SystemAlertsStore.getState().document;
  }

  static toExportData(): StoredDocument {
    return SystemAlertsStore.toStorageData();
  }

  /** One for each web service. */
  static getConfigAlerts(): readonly ConfigAlert[] {
    const all = Object.values(SystemAlertsStore.getState().configErrors);
    return uniq(all.map(({ service }) => service)).map((service) => {
      const own = all.filter((error) => error.service === service);
      return { service, errors: own.map(({ server, description }) => ({ server, description })) };
    });
  }

  /** So far there are configuration alerts only, which always count. The user can leave out the other two kinds. */
  static getNumberOfAlerts(_includeOutOfDateWebServiceAlerts = true, _includeWhatsNewAlerts = true): number {
    return SystemAlertsStore.getConfigAlerts().length;
  }
}

const SystemAlertsStore = appFlux.createStore(SystemAlertsStoreModel, 'SystemAlertsStore');
export default SystemAlertsStore;
