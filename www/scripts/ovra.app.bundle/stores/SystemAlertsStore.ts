import { partition, uniqBy } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import { getRefusalReason } from '../../api-v2/server/login';
import ServerActions, { type FailedServerLogin, type ServerSettings } from '../actions/ServerActions';
import ServiceActions, { type FailedExternalAuthLogin, type KnownVersion } from '../actions/ServiceActions';
import SystemAlertsActions, { type NewConfigAlert } from '../actions/SystemAlertsActions';
import { appFlux, type DispatchedAction } from '../libs/appFlux';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { OemContent } from '../libs/OemContent';
import {
  type ConfigAlert,
  NewAppAlert,
  OutOfDateWebServiceAlert,
  SilentPhoneAlert,
  type SystemAlert,
  versionedAlertsSort,
  WhatsNewAlert,
} from '../libs/SystemAlerts';
import { documentIn, documentsIn, type StoredDocument } from '../types/StoredDocument';
import { getServiceKey } from '../types/StoreUtils';
import { Version } from '../types/Version';
import APIFetchStore from './APIFetchStore';
import { PersistedStoreModel } from './PersistedStoreModel';
import PushNotificationsStore from './PushNotificationsStore';
import ServerStore from './ServerStore';
import ServiceStore from './ServiceStore';
import { withError, withoutMended, withoutServer, withoutService } from './systemAlerts/configAlerts';

type State = {
  /** One for each web service, of this run only. */
  configAlerts: readonly ConfigAlert[];
  /** One for each web service. Those that the user has dismissed stay, or else they would come back. */
  outOfDateWebServiceAlerts: readonly OutOfDateWebServiceAlert[];
  whatsNewAlert: WhatsNewAlert | undefined;
  /** Back at every start. */
  newAppAlert: NewAppAlert | undefined;
  /** Of this run only, in which one that was dismissed stays so. */
  silentPhoneAlert: SilentPhoneAlert | undefined;
};

const INITIAL_STATE: State = {
  configAlerts: [],
  outOfDateWebServiceAlerts: [],
  whatsNewAlert: undefined,
  newAppAlert: undefined,
  silentPhoneAlert: undefined,
};

/** What the user should know about the system itself. */
class SystemAlertsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(INITIAL_STATE, SystemAlertsStoreModel.storageKey, SystemAlertsActions.loadStorageData);
    this.bindListeners({
      onAddConfigAlert: SystemAlertsActions.addConfigAlert,
      onDismissConfigAlert: SystemAlertsActions.dismissConfigAlert,
      onDismissOutOfDateWebServiceAlert: SystemAlertsActions.dismissOutOfDateWebServiceAlert,
      onDismissWhatsNewAlert: SystemAlertsActions.dismissWhatsNewAlert,
      onDismissNewAppAlert: SystemAlertsActions.dismissNewAppAlert,
      onAddSilentPhoneAlert: SystemAlertsActions.addSilentPhoneAlert,
      onDismissSilentPhoneAlert: SystemAlertsActions.dismissSilentPhoneAlert,
      onDismissAll: SystemAlertsActions.dismissAll,
      onSetVersion: ServiceActions.setVersion,
      onPerformLoginError: ServerActions.performLoginError,
      onPerformExternalAuthLoginError: ServiceActions.performExternalAuthLoginError,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
      onDisableServer: ServerActions.disableServer,
      onUpdateServerSettings: ServerActions.updateServerSettings,
    });
    this.bindListeners({ onDisableServer: ServerActions.dropServer });
    this.bindListeners({ onDisableServer: SystemAlertsActions.withdrawErrors });
  }

  /** An error is over once the call that it tells of has succeeded, whoever has made that. */
  protected override reduce(state: State, { id, payload }: DispatchedAction): State {
    const isSuccess = id.endsWith('Success') && typeof payload === 'object' && payload !== null;
    const sourceKey = isSuccess && APIFetchStore.getSourceKey(payload);
    if (!sourceKey) return state;
    const configAlerts = withoutMended(state.configAlerts, sourceKey, id.replace(/Success$/, ''));
    return configAlerts === state.configAlerts ? state : { ...state, configAlerts };
  }

  onLoadStorageData(document: StoredDocument) {
    const outOfDate = documentsIn(document, 'outOfDateWebService').map(OutOfDateWebServiceAlert.fromStorage);
    this.setState({
      outOfDateWebServiceAlerts: uniqBy(outOfDate, getOwner).filter(getOwner),
      whatsNewAlert: OemContent.url.whatsNew ? readWhatsNew(documentIn(document, 'whatsNew')) : undefined,
      newAppAlert: DeviceUtils.isDevice() ? new NewAppAlert() : undefined,
    });
  }

  override onResetAllData() {
    super.onResetAllData();
    this.onLoadStorageData({});
  }

  onAddConfigAlert(alert: NewConfigAlert) {
    this.setState({ configAlerts: withError(this.state.configAlerts, alert) });
  }

  /** A refusal is told here and not by a step, since a refresh or a keep-alive may be the first to meet it. */
  onPerformLoginError({ server, status }: FailedServerLogin) {
    if (!status || !isRefusal(status)) return this.preventChange();
    const description =
      getRefusalReason(status) ?? KZ._('The login was refused. Check the username and the password.');
    const call = ServerActions.PERFORM_LOGIN;
    this.onAddConfigAlert({ service: server.service, server, description, call });
  }

  onPerformExternalAuthLoginError({ service, status }: FailedExternalAuthLogin) {
    if (!isRefusal(status)) return this.preventChange();
    const description = KZ._('The Tessaly login was refused. Check the username and the password.');
    this.onAddConfigAlert({ service, description, call: ServiceActions.PERFORM_EXTERNAL_AUTH_LOGIN });
  }

  /** An alert that was dismissed stays so until the web service has been brought up to date. */
  onSetVersion({ service, currentVersion, latestVersion }: KnownVersion) {
    const alerts = this.state.outOfDateWebServiceAlerts;
    const key = getServiceKey(service);
    const known = alerts.find((alert) => alert.service === key);
    const others = known ? alerts.filter((alert) => alert !== known) : alerts;
    const alert = new OutOfDateWebServiceAlert(key, currentVersion, known?.dismissed);
    const isOutOfDate = latestVersion.greaterThan(currentVersion);
    this.setState({ outOfDateWebServiceAlerts: isOutOfDate ? [...others, alert] : others });
  }

  onDismissConfigAlert({ service }: ConfigAlert) {
    this.onDisableService(service);
  }

  onDismissOutOfDateWebServiceAlert({ service }: OutOfDateWebServiceAlert) {
    const [own, others] = partition(
      this.state.outOfDateWebServiceAlerts,
      (alert) => alert.service === service,
    );
    this.setState({ outOfDateWebServiceAlerts: [...others, ...own.map((alert) => alert.dismiss())] });
  }

  onDismissWhatsNewAlert() {
    this.setState({ whatsNewAlert: this.state.whatsNewAlert?.dismiss() });
  }

  onDismissNewAppAlert() {
    this.setState({ newAppAlert: this.state.newAppAlert && new NewAppAlert(true) });
  }

  onAddSilentPhoneAlert() {
    this.setState({ silentPhoneAlert: this.state.silentPhoneAlert ?? new SilentPhoneAlert() });
  }

  onDismissSilentPhoneAlert() {
    this.setState({ silentPhoneAlert: new SilentPhoneAlert(true) });
  }

  /** What the user doesn't see stays. */
  onDismissAll(shown: readonly SystemAlert[]) {
    const { configAlerts, outOfDateWebServiceAlerts, whatsNewAlert, newAppAlert, silentPhoneAlert } =
      this.state;
    this.setState({
      configAlerts: configAlerts.filter((alert) => !shown.includes(alert)),
      outOfDateWebServiceAlerts: outOfDateWebServiceAlerts.map((alert) =>
        shown.includes(alert) ? alert.dismiss() : alert,
      ),
    });
    if (whatsNewAlert && shown.includes(whatsNewAlert)) this.onDismissWhatsNewAlert();
    if (newAppAlert && shown.includes(newAppAlert)) this.onDismissNewAppAlert();
    if (silentPhoneAlert && shown.includes(silentPhoneAlert)) this.onDismissSilentPhoneAlert();
  }

  /** What went wrong counts no longer. If it still does, the next start tells anew. */
  onDisableService(service: KZWEB2.Service) {
    this.setState({ configAlerts: withoutService(this.state.configAlerts, service) });
  }

  onDeleteService(service: KZWEB2.Service) {
    this.onDisableService(service);
    const key = getServiceKey(service);
    this.setState({
      outOfDateWebServiceAlerts: this.state.outOfDateWebServiceAlerts.filter(
        (alert) => alert.service !== key,
      ),
    });
  }

  onDisableServer(server: KZWEB2.Server) {
    this.setState({ configAlerts: withoutServer(this.state.configAlerts, server) });
  }

  onUpdateServerSettings({ server }: ServerSettings) {
    this.onDisableServer(server);
  }

  static readonly storageKey = 'systemAlerts';

  /** The oldest recorder that the successor of this application works with. */
  static readonly SERVER_SUPPORTS_NEWAPP = new Version(24, 9);

  static toStorageData(): StoredDocument {
    const { outOfDateWebServiceAlerts, whatsNewAlert } = SystemAlertsStore.getState();
    return {
      outOfDateWebService: outOfDateWebServiceAlerts.map((alert) => alert.toStorage()),
      ...(whatsNewAlert && { whatsNew: whatsNewAlert.toStorage() }),
    };
  }

  static toExportData(): StoredDocument {
    return SystemAlertsStore.toStorageData();
  }

  static getConfigAlerts(): readonly ConfigAlert[] {
    return SystemAlertsStore.getState().configAlerts;
  }

  /**
   * Those that were not dismissed, of web services whose latest version is known. Nobody has told it in this run of one that is
   * out of reach, or whose recorders are all switched off. The oldest version comes first.
   */
  static getOutOfDateWebServiceAlerts(): readonly OutOfDateWebServiceAlert[] {
    return SystemAlertsStore.getState()
      .outOfDateWebServiceAlerts.filter(
        ({ dismissed, service }) => !dismissed && ServiceStore.getLatestVersion(service),
      )
      .toSorted(versionedAlertsSort);
  }

  static getWhatsNewAlert(): WhatsNewAlert | undefined {
    const { whatsNewAlert } = SystemAlertsStore.getState();
    return whatsNewAlert?.dismissed ? undefined : whatsNewAlert;
  }

  static getNewAppAlert(includeDismissed = false): NewAppAlert | undefined {
    const { newAppAlert } = SystemAlertsStore.getState();
    const isHidden = newAppAlert?.dismissed && !includeDismissed;
    return isHidden || !SystemAlertsStore.canUseNewApp() ? undefined : newAppAlert;
  }

  /** There as long as the user misses any notification. */
  static getSilentPhoneAlert(): SilentPhoneAlert | undefined {
    const { silentPhoneAlert } = SystemAlertsStore.getState();
    const isMissed = PushNotificationsStore.hasWanted() && !PushNotificationsStore.getEnabled();
    return isMissed && !silentPhoneAlert?.dismissed ? silentPhoneAlert : undefined;
  }

  /** Whether the successor of this application is of use here. As long as no recorder is known, it may be. */
  static canUseNewApp(): boolean {
    if (!DeviceUtils.isDevice()) return false;
    const { servers } = ServerStore.getState();
    return servers.length === 0 || servers.some(supportsNewApp);
  }

  /** What there is to show, in the order of the page. It reads other stores, too. */
  static getAlerts(
    includeOutOfDateWebServiceAlerts = true,
    includeWhatsNewAlerts = true,
  ): readonly SystemAlert[] {
    return [
      SystemAlertsStore.getNewAppAlert() ?? [],
      SystemAlertsStore.getSilentPhoneAlert() ?? [],
      includeOutOfDateWebServiceAlerts ? SystemAlertsStore.getOutOfDateWebServiceAlerts() : [],
      SystemAlertsStore.getConfigAlerts(),
      (includeWhatsNewAlerts && SystemAlertsStore.getWhatsNewAlert()) || [],
    ].flat();
  }

  static getNumberOfAlerts(...kinds: Parameters<typeof SystemAlertsStore.getAlerts>): number {
    return SystemAlertsStore.getAlerts(...kinds).length;
  }
}

const SystemAlertsStore = appFlux.createStore(SystemAlertsStoreModel, 'SystemAlertsStore');
export default SystemAlertsStore;

const getOwner = ({ service }: OutOfDateWebServiceAlert): string => service;

/** What was dismissed of an earlier version says nothing about this one. */
function readWhatsNew(document: StoredDocument): WhatsNewAlert {
  const [known, current] = [WhatsNewAlert.fromStorage(document), WhatsNewAlert.currentAlert()];
  return known.version.equals(current.version) ? known : current;
}

function supportsNewApp({ detailInfo }: KZWEB2.Server): boolean {
  const version = Version.populateFromString(detailInfo?.version);
  return version !== undefined && !version.lessThan(SystemAlertsStore.SERVER_SUPPORTS_NEWAPP);
}
