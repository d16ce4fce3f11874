import * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { findById } from '../../api-v2/server/find';
import ApplicationActions from '../actions/ApplicationActions';
import SecurityIntegrationsActions, {
  type CompletedDeviceLogin,
  type FailedSensorAction,
  type FetchedDevices,
  type FetchedSensors,
  type KeptDeviceLogin,
  type SensorAction,
} from '../actions/SecurityIntegrationsActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { memoiseLast } from '../libs/memoiseLast';
import { findParentSensor } from '../libs/securityIntegrations/SecurityIntegrationsUtils';
import type {
  DeviceLogin,
  GrantedLogin,
  SecurityIntegrationsDeviceCredentials,
  SensorRequest,
} from '../types/SecurityIntegrations';
import type { StoredDocument } from '../types/StoredDocument';
import {
  getDeviceSensorKey,
  getSecurityIntegrationDeviceKey,
  getServerKey,
  getServiceKey,
  isOwnedBy,
  withoutOwners,
} from '../types/StoreUtils';
import { forgetWithOwner, whenDisconnected } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import ServerStore from './ServerStore';
import { type AnsweredActions, compareWithList, noteAnswer } from './securityIntegrations/answeredActions';
import {
  findLeftLogin,
  findLogin,
  isValid,
  prolong,
  readStoredLogins,
  recordLogin,
  takeLogins,
  toStoredLogins,
  withoutLogin,
} from './securityIntegrations/logins';
import { renewRecords } from './securityIntegrations/renewRecords';
import { getUserName } from './server/users';
import TapStore from './TapStore';

type Device = KZWEB2.SecurityIntegrationsDevice;
type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

/** How many want something. It may go with its recorder, and is wanted still when it returns. */
type Counts = Readonly<Record<string, number>>;

type State = {
  /** By the key of their recorder. Each stays the same object, and changes in place. */
  devices: Readonly<Record<string, readonly Device[]>>;
  /** By the key of their device; as above. */
  sensors: Readonly<Record<string, readonly Sensor[]>>;
  /** Who wants the devices of each recorder polled, by its key. */
  deviceSubscriptions: Counts;
  /** Who wants the sensors of each device polled, by its key. */
  sensorSubscriptions: Counts;
  answeredActions: AnsweredActions;
  /** The sensors on which a log-in may act, by the key of their device; missing until that is known. */
  validSensorIds: Readonly<Record<string, readonly ItemId[]>>;
  /** The devices to which the user is to log in, one after the other. */
  loginRequests: readonly Device[];
  /** The keys of the devices whose log-in is on its way. */
  activeLogins: readonly string[];
  /** The log-ins that the user chose to keep. */
  loginData: readonly SecurityIntegrationsDeviceCredentials[];
  /** By server key: who was logged in here before, while somebody else logs in and until the devices are listed for them. */
  leftUsers: Readonly<Record<string, string>>;
};

const initialState: State = {
  devices: {},
  sensors: {},
  deviceSubscriptions: {},
  sensorSubscriptions: {},
  answeredActions: {},
  validSensorIds: {},
  loginRequests: [],
  activeLogins: [],
  loginData: [],
  leftUsers: {},
};

/** The access-control and intrusion devices with their sensors, what is to be done with them, and who may do it. */
class SecurityIntegrationsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    const actions = SecurityIntegrationsActions;
    super(initialState, SecurityIntegrationsStoreModel.storageKey, actions.loadStorageData);
    this.bindListeners({
      onFetchDevicesSuccess: actions.fetchDevicesSuccess,
      onFetchSensorsSuccess: actions.fetchSensorsSuccess,
      onFetchSensorsError: actions.fetchSensorsError,
      onSubscribeDeviceUpdates: actions.subscribeDeviceUpdates,
      onUnsubscribeDeviceUpdates: actions.unsubscribeDeviceUpdates,
      onSubscribeToSensorUpdates: actions.subscribeToSensorUpdates,
      onUnsubscribeFromSensorUpdates: actions.unsubscribeFromSensorUpdates,
      onPerformSensorAction: actions.performSensorAction,
      onSensorActionCompleted: actions.performSensorActionSuccess,
      onSensorActionFailed: actions.performSensorActionError,
      onAddLoginRequest: actions.addLoginRequest,
      onAcknowledgeLoginRequest: actions.acknowledgeLoginRequest,
      onUpdateDeviceToken: actions.updateDeviceToken,
      onPerformDeviceLogin: actions.performDeviceLogin,
      onLoginCompleted: actions.performDeviceLoginSuccess,
      onLoginFailed: actions.performDeviceLoginError,
      onLogoutCompleted: actions.performDeviceLogoutSuccess,
      onEndExpiredLogins: actions.endExpiredLogins,
      onClearAllCredentials: actions.clearAllCredentials,
      onSetRunState: ApplicationActions.setRunState,
    });
    this.bindListeners({ onLogoutCompleted: actions.dropDeviceLogin });
    whenDisconnected(this, (ownerKeys) => {
      const isStaying = (device: Device) => !isOwnedBy(getSecurityIntegrationDeviceKey(device), ownerKeys);
      this.setState({ loginRequests: this.state.loginRequests.filter(isStaying) });
    });
    this.bindAction(ServerActions.changeUser, (serverKeys) => {
      const users = serverKeys.flatMap((key) => {
        const server = ServerStore.getServerByKey(key);
        return server ? [[key, getUserName(server)] as const] : [];
      });
      // A name that was mistyped has logged in nobody: the one before it stays.
      this.setState({ leftUsers: { ...Object.fromEntries(users), ...this.state.leftUsers } });
    });
    this.bindAction(ServiceActions.deleteService, (service) => {
      const { loginData, activeLogins } = this.state;
      const ownerKeys = [getServiceKey(service)];
      this.setState({
        loginData: loginData.filter(({ serverKey }) => !isOwnedBy(serverKey, ownerKeys)),
        activeLogins: activeLogins.filter((key) => !isOwnedBy(key, ownerKeys)),
      });
    });
    forgetWithOwner(this, 'devices', 'sensors', 'answeredActions', 'validSensorIds');
  }

  onLoadStorageData(document: StoredDocument) {
    const ofThisRun = this.state.loginData.filter(({ saveToDisk }) => !saveToDisk);
    this.setState({ loginData: [...ofThisRun, ...readStoredLogins(document)] });
  }

  /** What is on the screen still wants its states. */
  override onResetAllData() {
    const { deviceSubscriptions, sensorSubscriptions } = this.state;
    super.onResetAllData();
    this.setState({ deviceSubscriptions, sensorSubscriptions });
  }

  /** A poll asks only for the sensors of devices that are new, have told of none yet, or have come or gone. */
  onFetchDevicesSuccess({ server, devices, isPolled }: FetchedDevices) {
    const key = getServerKey(server);
    const held = this.state.devices[key] ?? [];
    const connections = new Map(held.map((device) => [device, device.connectionStatus]));
    const { records, hasChanged } = renewRecords(held, devices, ({ token, tokenExpiration }) => ({
      token,
      tokenExpiration,
    }));
    for (const device of records) {
      const hasSensors = getSecurityIntegrationDeviceKey(device) in this.state.sensors;
      const isAsBefore = hasSensors && connections.get(device) === device.connectionStatus;
      if (!isPolled || !isAsBefore) SecurityIntegrationsActions.fetchSensors.defer(device);
    }
    if (!hasChanged && this.state.devices[key]) return this.preventChange();
    const gone = held.filter((device) => !records.includes(device));
    const goneKeys = gone.map(getSecurityIntegrationDeviceKey);
    this.setState({
      devices: { ...this.state.devices, [key]: records },
      sensors: withoutOwners(this.state.sensors, ...goneKeys),
      answeredActions: withoutOwners(this.state.answeredActions, ...goneKeys),
      loginRequests: this.state.loginRequests.filter(
        (device) => !goneKeys.includes(getSecurityIntegrationDeviceKey(device)),
      ),
      loginData: takeLogins(this.state.loginData, server, records, this.state.leftUsers[key]),
      leftUsers: withoutOwners(this.state.leftUsers, key),
    });
  }

  /** The answer of a device that has left its recorder meanwhile comes too late. */
  onFetchSensorsSuccess({ device, sensors, askedAt }: FetchedSensors) {
    const key = getSecurityIntegrationDeviceKey(device);
    const held = SecurityIntegrationsStore.getDeviceByKey(key);
    if (!held && this.state.devices[getServerKey(device.server)]) return this.preventChange();
    const { records, hasChanged } = renewRecords(this.state.sensors[key], sensors);
    // A device that was away is another object by now, which gets the log-in. Half a list is filled up with sensors from before.
    for (const sensor of records) sensor.device = held ?? device;
    const answeredActions = compareWithList(this.state.answeredActions, key, records, askedAt);
    const isFirst = !this.state.sensors[key];
    if (!hasChanged && !isFirst && answeredActions === this.state.answeredActions)
      return this.preventChange();
    this.setState({
      sensors: hasChanged || isFirst ? { ...this.state.sensors, [key]: records } : this.state.sensors,
      answeredActions,
    });
  }

  onFetchSensorsError(device: Device) {
    const { answeredActions } = this.state;
    this.setState({
      answeredActions: compareWithList(answeredActions, getSecurityIntegrationDeviceKey(device)),
    });
  }

  onSubscribeDeviceUpdates({ server }: Pick<Device, 'server'>) {
    this.#count('deviceSubscriptions', getServerKey(server), 1);
  }

  onUnsubscribeDeviceUpdates({ server }: Pick<Device, 'server'>) {
    this.#count('deviceSubscriptions', getServerKey(server), -1);
  }

  onSubscribeToSensorUpdates({ device }: Pick<Sensor, 'device'>) {
    this.#count('sensorSubscriptions', getSecurityIntegrationDeviceKey(device), 1);
  }

  onUnsubscribeFromSensorUpdates({ device }: Pick<Sensor, 'device'>) {
    this.#count('sensorSubscriptions', getSecurityIntegrationDeviceKey(device), -1);
  }

  /** A list that is scrolled counts all the time. Only what is wanted first, or no longer, is news. */
  #count(field: 'deviceSubscriptions' | 'sensorSubscriptions', key: string, change: 1 | -1) {
    const { [key]: before = 0, ...others } = this.state[field];
    const after = Math.max(before + change, 0);
    this.setState({ [field]: after > 0 ? { ...others, [key]: after } : others });
    if (before > 0 && after > 0) this.changeSilently();
  }

  /** A log-in that isn't kept ends some minutes after its last use. */
  onPerformSensorAction({ sensor: { device } }: SensorRequest) {
    if (!device.isLoggedIn() || findLogin(this.state.loginData, device)) return this.preventChange();
    prolong(device);
  }

  onSensorActionCompleted({ sensor, action }: SensorAction) {
    this.setState({ answeredActions: noteAnswer(this.state.answeredActions, sensor, action, false) });
  }

  /** The dialog goes with the action for which it asks. */
  onSensorActionFailed({ sensor, action, failure }: FailedSensorAction) {
    if (failure !== 'unsent') {
      const isRefused = failure !== 'unanswered';
      this.setState({ answeredActions: noteAnswer(this.state.answeredActions, sensor, action, isRefused) });
      return;
    }
    const isAwaited = TapStore.getWaiting(sensor.device).some(
      ({ item }) => getDeviceSensorKey(item) !== getDeviceSensorKey(sensor),
    );
    if (!isAwaited) this.#forgetLoginRequest(sensor.device);
  }

  /** The user is asked once, and neither while a log-in is on its way nor after it. */
  onAddLoginRequest(device: Device) {
    const { loginRequests, activeLogins } = this.state;
    const isServed =
      device.isLoggedIn() ||
      activeLogins.includes(getSecurityIntegrationDeviceKey(device)) ||
      loginRequests.some((each) => isSameDevice(each, device));
    if (isServed) return this.preventChange();
    this.setState({ loginRequests: [...loginRequests, device] });
  }

  onAcknowledgeLoginRequest(device: Device) {
    this.#forgetLoginRequest(device);
  }

  onPerformDeviceLogin({ device }: DeviceLogin) {
    const key = getSecurityIntegrationDeviceKey(device);
    this.#forgetLogin(device);
    this.setState({ activeLogins: [...this.state.activeLogins, key] });
  }

  /** A device may have left the list meanwhile. */
  onLoginCompleted(login: CompletedDeviceLogin) {
    this.#endActiveLogin(login.device);
    if (!SecurityIntegrationsStore.getDeviceByKey(getSecurityIntegrationDeviceKey(login.device))) return;
    this.setState({ loginData: recordLogin(this.state.loginData, login) });
    this.#putIntoForce(login.device, login);
  }

  onUpdateDeviceToken({ device, ...login }: KeptDeviceLogin) {
    this.#putIntoForce(device, login);
  }

  onLoginFailed(device: Device) {
    this.#endActiveLogin(device);
  }

  onLogoutCompleted(device: Device) {
    const held = SecurityIntegrationsStore.getDeviceByKey(getSecurityIntegrationDeviceKey(device));
    this.#forgetLogin(device);
    if (!held) return;
    held.token = held.tokenExpiration = null;
    SecurityIntegrationsActions.fetchSensors.defer(held);
  }

  onEndExpiredLogins(devices: readonly Device[]) {
    this.setState({
      loginData: this.state.loginData.filter(isValid),
      validSensorIds: withoutOwners(
        this.state.validSensorIds,
        ...devices.map(getSecurityIntegrationDeviceKey),
      ),
    });
  }

  onClearAllCredentials() {
    this.setState({ loginData: [], validSensorIds: {}, loginRequests: [], activeLogins: [] });
  }

  /**
   * Only what is kept for 30 days outlives a pause. The question for a log-in stays: the user may fetch the password from
   * another application.
   */
  onSetRunState(isPaused: boolean) {
    if (!isPaused) return this.preventChange();
    const { loginData, validSensorIds } = this.state;
    const lasting = loginData.filter(({ saveToDisk }) => saveToDisk);
    if (lasting.length < loginData.length) this.setState({ loginData: lasting });
    const ended = SecurityIntegrationsStore.getAllDevices().filter((device) => !findLogin(lasting, device));
    this.setState({
      validSensorIds: withoutOwners(validSensorIds, ...ended.map(getSecurityIntegrationDeviceKey)),
    });
  }

  /** The device gets its token together with what it allows, so that nobody finds the one without the other. */
  #putIntoForce(device: Device, { token, tokenExpiration, sensorIds }: GrantedLogin) {
    const key = getSecurityIntegrationDeviceKey(device);
    const held = SecurityIntegrationsStore.getDeviceByKey(key);
    this.#forgetLoginRequest(device);
    if (!held) return;
    Object.assign(held, { token, tokenExpiration });
    if (tokenExpiration && !findLogin(this.state.loginData, held)) prolong(held, tokenExpiration);
    this.setState({ validSensorIds: { ...this.state.validSensorIds, [key]: sensorIds } });
    SecurityIntegrationsActions.fetchSensors.defer(held);
  }

  #forgetLoginRequest(device: Device) {
    this.setState({ loginRequests: this.state.loginRequests.filter((each) => !isSameDevice(each, device)) });
  }

  #endActiveLogin(device: Device) {
    const ended = getSecurityIntegrationDeviceKey(device);
    this.setState({ activeLogins: this.state.activeLogins.filter((key) => key !== ended) });
  }

  #forgetLogin(device: Device) {
    this.setState({
      loginData: withoutLogin(this.state.loginData, device),
      validSensorIds: withoutOwners(this.state.validSensorIds, getSecurityIntegrationDeviceKey(device)),
    });
  }

  static readonly storageKey = 'securityIntegrations';
  static toStorageData(): StoredDocument {
    return toStoredLogins(SecurityIntegrationsStore.getState().loginData);
  }

  /** Nothing of the document is of use without its tokens. */
  static toExportData(includeCredentials = false): StoredDocument {
    return includeCredentials ? SecurityIntegrationsStore.toStorageData() : {};
  }

  static getAllDevices(): readonly Device[] {
    return flatten(SecurityIntegrationsStore.getState().devices);
  }

  static getEnabledDevices(): readonly Device[] {
    return SecurityIntegrationsStore.getAllDevices().filter(({ enabled }) => enabled);
  }

  static getDeviceByKey(key: string): Device | undefined {
    return SecurityIntegrationsStore.getAllDevices().find(
      (device) => getSecurityIntegrationDeviceKey(device) === key,
    );
  }

  /** Those of every device. The very same list until one of them has changed. */
  static getAllSensors(): readonly Sensor[] {
    return flattenSensors(SecurityIntegrationsStore.getState().sensors);
  }

  /** @param key names the device too, as `getDeviceSensorKey` gives it */
  static getSensorByKey(key: string): Sensor | undefined {
    return indexSensors(SecurityIntegrationsStore.getAllSensors()).get(key);
  }

  /** The one of this id on a recorder; nothing where several devices have one, since nobody knows which is meant. */
  static getSensorById(server: KZWEB2.Server, id: ItemId): Sensor | undefined {
    const [sensor, ...others] = SecurityIntegrationsStore.getSensorsById(server, id);
    return others.length === 0 ? sensor : undefined;
  }

  /** Those of this id, of all devices of a recorder. */
  static getSensorsById(server: KZWEB2.Server, id: ItemId): readonly Sensor[] {
    const serverKey = getServerKey(server);
    return Object.entries(SecurityIntegrationsStore.getState().sensors).flatMap(([key, sensors]) =>
      isOwnedBy(key, [serverKey]) ? (findById(sensors, id) ?? []) : [],
    );
  }

  /** The sensor that contains another, as a door contains its lock. */
  static findParentSensor(sensor: Sensor): Sensor | undefined {
    return findParentSensor(sensor, SecurityIntegrationsStore.getAllSensors());
  }

  /** Whether the user may act on a sensor. Before the log-in to its device, nobody knows better. */
  static canUserPerformActionOnSensor(device: Device, sensorId: ItemId): boolean {
    if (!device.isLoggedIn() || device.authType === KZWEB2.securityIntegrationsAuthType.none) return true;
    const valid =
      SecurityIntegrationsStore.getState().validSensorIds[getSecurityIntegrationDeviceKey(device)];
    return valid?.some((id) => `${id}` === `${sensorId}`) ?? false;
  }

  /** From the send until it is known what came of it: the sensor takes no other action meanwhile. */
  static isSensorBusy(sensor: Sensor): boolean {
    const answered = findAnswered(sensor);
    return TapStore.getStage(sensor) === 'sent' || (answered !== undefined && !answered.isOverdue);
  }

  /** Whether a sensor may stand otherwise by now than it reports, since an action was sent that it doesn't show. */
  static isSensorChanging(sensor: Sensor): boolean {
    const isSent = TapStore.getStage(sensor) === 'sent';
    return (isSent && !TapStore.isShown(sensor)) || findAnswered(sensor) !== undefined;
  }

  /** The device to which the user is to log in now. */
  static getCurrentLoginRequest(): Device | undefined {
    return SecurityIntegrationsStore.getState().loginRequests[0];
  }

  /** Whether the user is to type a log-in to a device, rather than wait for one. */
  static isUserAsked(device: Device): boolean {
    return isRequested(device) && !SecurityIntegrationsStore.getCredentialsForDevice(device);
  }

  /** Whether the user has logged in to a device, and there is no answer yet. */
  static isLoggingIn(device: Device): boolean {
    return SecurityIntegrationsStore.getState().activeLogins.includes(
      getSecurityIntegrationDeviceKey(device),
    );
  }

  /** Whether a log-in to a device may still come. */
  static isLoginAwaited(device: Device): boolean {
    return isRequested(device) || SecurityIntegrationsStore.isLoggingIn(device);
  }

  /** The log-in to a device that was kept, unless it has expired. */
  static getCredentialsForDevice(device: Device): SecurityIntegrationsDeviceCredentials | undefined {
    return findLogin(SecurityIntegrationsStore.getState().loginData, device);
  }

  /** The token of a log-in that was kept by the user before, which is to end. */
  static getLeftToken(device: Device): string | undefined {
    const { loginData, leftUsers } = SecurityIntegrationsStore.getState();
    return findLeftLogin(loginData, device, leftUsers[getServerKey(device.server)])?.token;
  }
}

const SecurityIntegrationsStore = appFlux.createStore(
  SecurityIntegrationsStoreModel,
  'SecurityIntegrationsStore',
);
export default SecurityIntegrationsStore;

const isSameDevice = (one: Device, other: Device): boolean =>
  getSecurityIntegrationDeviceKey(one) === getSecurityIntegrationDeviceKey(other);

const isRequested = (device: Device): boolean =>
  SecurityIntegrationsStore.getState().loginRequests.some((each) => isSameDevice(each, device));

const flatten = memoiseLast((lists: State['devices']): readonly Device[] => Object.values(lists).flat());
const flattenSensors = memoiseLast((lists: State['sensors']): readonly Sensor[] =>
  Object.values(lists).flat(),
);

const indexSensors = memoiseLast(
  (sensors: readonly Sensor[]): ReadonlyMap<string, Sensor> =>
    new Map(sensors.map((sensor) => [getDeviceSensorKey(sensor), sensor])),
);

const findAnswered = (sensor: Sensor) =>
  SecurityIntegrationsStore.getState().answeredActions[getDeviceSensorKey(sensor)];
