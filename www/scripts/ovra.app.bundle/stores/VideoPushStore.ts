import { mapValues } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import VideoPushActions, {
  type ListedDisplays,
  type MessageProgress,
  type TargetContent,
} from '../actions/VideoPushActions';
import { appFlux } from '../libs/appFlux';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { memoiseLast } from '../libs/memoiseLast';
import { PageTypes } from '../libs/PageTypes';
import { type ListSortType, sortItems } from '../libs/SortUtils';
import { MaxPanelsByPlatform } from '../libs/video/MaxPanelsByPlatform';
import { flagIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { getServerKey, getServiceKey, getVideoPushTargetKey, withoutOwners } from '../types/StoreUtils';
import { type VideoPushMessageStatus, VideoPushMessageStatuses } from '../types/VideoPushMessageStatuses';
import ApplicationStore from './ApplicationStore';
import { whenSwitchedOff } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';

/** The displays of a web service, as it has listed them last. */
type Displays = { targets: readonly KZWEB2.VideoPushTarget[]; hasFailed: boolean };

/** What was last sent to a display, and how far it has come. */
export type SentMessage = {
  message: KZWEB2.VideoPushMessage;
  status: VideoPushMessageStatus;
  /** How often the web service was asked for it. */
  pollCount: number;
  /** When the status changed last. */
  time: Date;
};

type State = {
  name: string;
  guid: string;
  receive: boolean;
  /** Values of `VideoPushCapabilities`. */
  capabilities: readonly number[];
  targetContent?: TargetContent;
  /** Target keys, in the order in which they were chosen. */
  selectedTargets: readonly string[];
  /** By service key. */
  displays: Readonly<Record<string, Displays>>;
  /** By target key. */
  messages: Readonly<Record<string, SentMessage>>;
};

const { liveVideo, liveAudio, liveDigitalPtz, liveTours, liveFullScreen } = KZWEB2.VideoPushCapabilities;
const { pending, transmitting, sent, failed, timeout } = VideoPushMessageStatuses;
const FINAL_STATUSES: readonly number[] = [sent, failed, timeout];

/** This device as a display that others send to, and what it sends to other displays. */
class VideoPushStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      {
        name: '',
        guid: '',
        receive: false,
        capabilities: [liveVideo, liveDigitalPtz, liveTours, liveFullScreen],
        selectedTargets: [],
        displays: {},
        messages: {},
      },
      VideoPushStoreModel.storageKey,
      VideoPushActions.loadStorageData,
    );
    this.bindListeners({
      onSetName: VideoPushActions.setName,
      onSetGuid: VideoPushActions.setGuid,
      onSetReceivingEnabled: VideoPushActions.setReceivingEnabled,
      onSetTargetContent: VideoPushActions.setTargetContent,
      onChangePage: ApplicationActions.changePage,
      onSelectTarget: VideoPushActions.selectTarget,
      onUnselectTarget: VideoPushActions.unselectTarget,
      onUnselectAllTargets: VideoPushActions.unselectAllTargets,
      onSetTargets: VideoPushActions.setTargets,
      onRefuseTargets: VideoPushActions.refuseTargets,
      onSendMessage: VideoPushActions.sendMessage,
      onRefuseMessage: VideoPushActions.refuseMessage,
      onSetMessageStatus: VideoPushActions.setMessageStatus,
      onClearMessages: VideoPushActions.clearMessages,
      onForgetIds: HostDeviceActions.forgetIds,
      onAudioPlaybackSupported: HostDeviceActions.audioPlaybackSupported,
    });
    whenSwitchedOff(this, (ownerKeys) => {
      const displays = withoutOwners(this.state.displays, ...ownerKeys);
      this.setState({ displays: mapValues(displays, (listed) => withoutReach(listed, ownerKeys)) });
    });
  }

  /** What the device can do stays true. */
  override onResetAllData() {
    const { capabilities } = this.state;
    super.onResetAllData();
    this.setState({ capabilities });
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({
      name: textIn(document, 'name'),
      receive: flagIn(document, 'receive'),
      guid: textIn(document, 'guid') || this.state.guid,
    });
  }

  /**
   * Two devices of one identity would take each other's messages, and nobody could tell two displays of one name apart. So only a
   * device that is no display takes the name from the backup, and it doesn't become one.
   */
  override onApplyRestoreData(backup: StoredDocument) {
    const { name, guid, receive } = this.state;
    super.onApplyRestoreData(backup);
    this.setState(receive ? { name, guid, receive } : { guid, receive });
  }

  onSetName(name: string) {
    this.setState({ name });
  }

  onSetGuid(guid: string) {
    this.setState({ guid });
  }

  onForgetIds() {
    this.setState({ guid: '' });
  }

  onSetReceivingEnabled(receive: boolean) {
    this.setState({ receive });
  }

  onSetTargetContent(targetContent: TargetContent) {
    this.setState({ targetContent });
  }

  /** What is to be sent stays the same for as long as the way back leads to the page that sends it. */
  onChangePage() {
    this.waitFor(ApplicationStore);
    const isKept = ApplicationStore.getState().pageHistory.includes(PageTypes.videoPushTargetList);
    if (isKept || !this.state.targetContent) return this.preventChange();
    this.setState({ targetContent: undefined });
  }

  onSelectTarget(target: KZWEB2.VideoPushTarget) {
    this.onUnselectTarget(target);
    this.setState({ selectedTargets: [...this.state.selectedTargets, getVideoPushTargetKey(target)] });
  }

  onUnselectTarget(target: KZWEB2.VideoPushTarget) {
    const key = getVideoPushTargetKey(target);
    this.setState({ selectedTargets: this.state.selectedTargets.filter((selected) => selected !== key) });
  }

  onUnselectAllTargets() {
    this.setState({ selectedTargets: [] });
  }

  /** A display that is reached through no recorder can't be sent anything. One that hasn't changed keeps its record. */
  onSetTargets({ service, targets }: ListedDisplays) {
    const { targets: before = [] } = this.state.displays[getServiceKey(service)] ?? {};
    const reached = targets
      .filter(({ servers }) => servers.length > 0)
      .map((target) => before.find((known) => isSameTarget(known, target)) ?? target);
    this.#setDisplays(service, { targets: sortItems(reached, ['id'], 'alphabetical'), hasFailed: false });
  }

  onRefuseTargets(service: KZWEB2.Service) {
    const { targets = [] } = this.state.displays[getServiceKey(service)] ?? {};
    this.#setDisplays(service, { targets, hasFailed: true });
  }

  onSendMessage(message: KZWEB2.VideoPushMessage) {
    this.#setMessage({ message, status: pending, pollCount: 0, time: new Date() });
  }

  onRefuseMessage(message: KZWEB2.VideoPushMessage) {
    this.#setMessage({ message, status: failed, pollCount: 0, time: new Date() });
  }

  /** An answer may be about the message before, or come after a later one that was final. */
  onSetMessageStatus({ message, status, pollCount = 0 }: MessageProgress) {
    const known = message.target && this.state.messages[getVideoPushTargetKey(message.target)];
    if (known?.message !== message || FINAL_STATUSES.includes(known.status)) return this.preventChange();
    this.#setMessage({
      message,
      status,
      pollCount,
      time: status === known.status ? known.time : new Date(),
    });
  }

  onClearMessages() {
    this.setState({ messages: {} });
  }

  onAudioPlaybackSupported(isSupported: boolean) {
    const others = this.state.capabilities.filter((capability) => capability !== liveAudio);
    this.setState({ capabilities: isSupported ? [...others, liveAudio] : others });
  }

  #setDisplays(service: KZWEB2.Service, displays: Displays) {
    this.setState({ displays: { ...this.state.displays, [getServiceKey(service)]: displays } });
  }

  #setMessage(sentMessage: SentMessage) {
    const { target } = sentMessage.message;
    if (!target) return this.preventChange();
    this.setState({ messages: { ...this.state.messages, [getVideoPushTargetKey(target)]: sentMessage } });
  }

  static readonly storageKey = 'videoPush';

  static toStorageData(): StoredDocument {
    const { name, guid, receive } = VideoPushStore.getState();
    return { name, guid, receive };
  }

  static toExportData(): StoredDocument {
    return { name: VideoPushStore.getName() };
  }

  static getName(): string {
    return VideoPushStore.getState().name;
  }

  /** Names this device to every web service. */
  static getGuid(): string {
    return VideoPushStore.getState().guid;
  }

  static getReceivingEnabled(): boolean {
    return VideoPushStore.getState().receive;
  }

  static getTargetContent(): TargetContent | undefined {
    return VideoPushStore.getState().targetContent;
  }

  static getSelectedTargets(): readonly string[] {
    return VideoPushStore.getState().selectedTargets;
  }

  static isTargetSelected(target: KZWEB2.VideoPushTarget): boolean {
    return VideoPushStore.getSelectedTargets().includes(getVideoPushTargetKey(target));
  }

  static getCapabilities(): readonly number[] {
    return VideoPushStore.getState().capabilities;
  }

  /** How many panels this device shows at most. A phone may say late that it is a tablet, so that isn't kept. */
  static getMaxVideoPanels(): number {
    return MaxPanelsByPlatform[DeviceUtils.getPlatform()];
  }

  /** The displays of all web services. Each web service numbers its own, so only their keys tell them apart. */
  static getTargets(sort?: ListSortType): readonly KZWEB2.VideoPushTarget[] {
    return listTargets(VideoPushStore.getState().displays, sort);
  }

  static findTarget(key: string): KZWEB2.VideoPushTarget | undefined {
    return VideoPushStore.getTargets().find((target) => getVideoPushTargetKey(target) === key);
  }

  /** How it went when a web service was last asked for its displays; nothing before its first answer. */
  static getOutcome(service: KZWEB2.Service): 'listed' | 'failed' | undefined {
    const displays = VideoPushStore.getState().displays[getServiceKey(service)];
    return displays && (displays.hasFailed ? 'failed' : 'listed');
  }

  static getMessages(): readonly SentMessage[] {
    return Object.values(VideoPushStore.getState().messages);
  }

  /** Those that no display has fetched yet. */
  static getMessagesOnTheirWay(): readonly SentMessage[] {
    return VideoPushStore.getMessages().filter(({ status }) => status === transmitting);
  }

  static getMessageForTarget(target: KZWEB2.VideoPushTarget): SentMessage | undefined {
    return VideoPushStore.getState().messages[getVideoPushTargetKey(target)];
  }
}

const VideoPushStore = appFlux.createStore(VideoPushStoreModel, 'VideoPushStore');
export default VideoPushStore;

const isSameTarget = (one: KZWEB2.VideoPushTarget, other: KZWEB2.VideoPushTarget): boolean =>
  one.id === other.id &&
  one.name === other.name &&
  one.maxPanels === other.maxPanels &&
  isSameList(one.capabilities, other.capabilities) &&
  isSameList(one.servers, other.servers);

const isSameList = <Item>(one: readonly Item[], other: readonly Item[]): boolean =>
  one.length === other.length && one.every((item, index) => item === other[index]);

/** Leaves out the displays that are reached through none but the given recorders. */
const withoutReach = ({ targets, hasFailed }: Displays, serverKeys: readonly string[]): Displays => ({
  targets: targets.filter(
    ({ servers }) => !servers.every((server) => serverKeys.includes(getServerKey(server))),
  ),
  hasFailed,
});

const listTargets = memoiseLast((displays: State['displays'], sort?: ListSortType) =>
  sortItems(
    Object.values(displays).flatMap(({ targets }) => targets),
    ['name', 'id'],
    sort,
  ),
);
