import { mapValues, omit, uniqBy } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import AnalyticActions, { type FetchedAnalyticRules } from '../actions/AnalyticActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import PushNotificationsActions, {
  type AwaitedEvent,
  type IdentifiedClient,
  type SubscriptionAnswer,
} from '../actions/PushNotificationsActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions, { type FetchedServers } from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { canPush } from '../libs/PushNotificationUtils';
import { AnalyticSubscription } from '../libs/push/AnalyticSubscription';
import { EventMonitorSubscription } from '../libs/push/EventMonitorSubscription';
import type { Subscription } from '../libs/push/Subscription';
import {
  type PushClient,
  type PushNotificationType,
  PushNotificationTypes,
  type PushRegistration,
} from '../types/PushNotificationTypes';
import { documentsIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { getServerKey, getServiceKey, getSubscriptionKey, isOwnedBy } from '../types/StoreUtils';
import EventMonitoringStore from './EventMonitoringStore';
import { PersistedStoreModel } from './PersistedStoreModel';
import {
  isSameClient,
  type KnownClient,
  type LeftClient,
  readClient,
  readLeftClient,
  toKnownClient,
} from './pushNotifications/knownClients';
import { listLinkOffers } from './pushNotifications/listLinkOffers';
import {
  byPlace,
  getOwnerKey,
  getPlace,
  isGone,
  readSubscription,
  type SavedSubscription,
  takeUp,
  toEntry,
  type Wanted,
} from './pushNotifications/savedSubscriptions';
import ServerStore from './ServerStore';
import ServiceStore from './ServiceStore';

type Subscriptions = Readonly<Record<string, Subscription>>;

type State = {
  /** The latest failure that the user has yet to hear of, untranslated. */
  errors: string;
  registration?: PushRegistration;
  /** By service key. */
  clients: Readonly<Record<string, PushClient>>;
  /** What the user wants, by subscription key. */
  subscriptions: Subscriptions;
  /** What a web service is to notify of no longer, until it has agreed. By `getPlace`, since another one may go on with it. */
  ending: Subscriptions;
  savedSubscriptions: readonly SavedSubscription[];
  /** Those of earlier runs, by service key. */
  savedClients: Readonly<Record<string, KnownClient>>;
  leftClients: readonly LeftClient[];
  awaited: AwaitedEvent;
};

/** What this device is notified of. `utils/pushClients` brings the web services in line with it. */
class PushNotificationsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      {
        errors: '',
        clients: {},
        subscriptions: {},
        ending: {},
        savedSubscriptions: [],
        savedClients: {},
        leftClients: [],
        awaited: 'none',
      },
      PushNotificationsStoreModel.storageKey,
      PushNotificationsActions.loadStorageData,
    );
    this.bindListeners({
      onAddSubscription: PushNotificationsActions.addSubscription,
      onRemoveSubscription: PushNotificationsActions.removeSubscription,
      onSetDeviceRegistration: PushNotificationsActions.setDeviceRegistration,
      onClearErrors: PushNotificationsActions.clearErrors,
      onAwaitEvent: PushNotificationsActions.awaitEvent,
      onSetClient: PushNotificationsActions.setClient,
      onRemoveClient: PushNotificationsActions.removeClient,
      onClientDismissed: PushNotificationsActions.clientDismissed,
      onIdentifyClient: PushNotificationsActions.identifyClient,
      onSubscribed: PushNotificationsActions.subscribed,
      onUnsubscribed: PushNotificationsActions.unsubscribed,
      onFetchServersSuccess: ServiceActions.fetchServersSuccess,
      onFetchAnalyticRulesSuccess: AnalyticActions.fetchAnalyticRulesSuccess,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
      onDisableServer: ServerActions.disableServer,
      onDropServer: ServerActions.dropServer,
      onChangeUser: ServerActions.changeUser,
      onForgetIds: HostDeviceActions.forgetIds,
    });
    this.bindAction(EventMonitoringActions.fetchProfilesSuccess, () => this.#followLinks());
    this.bindAction(ServiceActions.fetchFCMCapabilitySuccess, () => this.#followLinks());
  }

  onLoadStorageData(document: StoredDocument) {
    const saved = documentsIn(document, 'subscriptions').flatMap(readSubscription);
    const savedClients = documentsIn(document, 'clientIds').map((entry) => [
      textIn(entry, 'serviceKey'),
      readClient(entry),
    ]);
    this.setState({
      savedSubscriptions: uniqBy(saved, getPlace),
      savedClients: Object.fromEntries(savedClients),
      leftClients: documentsIn(document, 'leftClients').map(readLeftClient),
    });
  }

  /** A backup may come from another device. What web services know of this one is no part of it. */
  override onApplyRestoreData(backup: StoredDocument) {
    const { leftClients } = this.state;
    super.onApplyRestoreData(backup);
    this.setState({ savedClients: {}, leftClients });
  }

  /** The push network still knows this device, and so does each web service until it has confirmed that it doesn't. */
  override onResetAllData() {
    const { registration, clients, savedClients, leftClients } = this.state;
    const known = [...Object.values(clients).map(toKnownClient), ...Object.values(savedClients)];
    super.onResetAllData();
    this.setState({ registration, leftClients: [...leftClients, ...known.filter(({ address }) => address)] });
  }

  /** What the user wants stays. What was to end ends on the other device. */
  onForgetIds() {
    const savedSubscriptions = this.state.savedSubscriptions.filter(({ isEnding }) => !isEnding);
    this.setState({ clients: {}, savedClients: {}, leftClients: [], ending: {}, savedSubscriptions });
  }

  /** A phone reports the same registration again and again. */
  onSetDeviceRegistration({ id, type }: PushRegistration) {
    const known = this.state.registration;
    if (known?.id === id && known.type === type) return this.preventChange();
    this.setState({ registration: { id, type } });
  }

  onClearErrors() {
    this.setState({ errors: '' });
  }

  onAwaitEvent(awaited: AwaitedEvent) {
    this.setState({ awaited });
  }

  onAddSubscription(subscription: Subscription) {
    const { id } = subscription;
    const { subscriptions, savedSubscriptions } = this.state;
    if (Object.hasOwn(subscriptions, id)) return this.preventChange();
    const place = getPlace(toEntry(subscription));
    this.setState({
      subscriptions: { ...subscriptions, [id]: subscription },
      savedSubscriptions: savedSubscriptions.filter((saved) => getPlace(saved) !== place),
    });
  }

  onRemoveSubscription(subscription: Subscription) {
    if (this.state.subscriptions[subscription.id] !== subscription) return this.preventChange();
    this.#end([subscription]);
    this.#endElsewhere(subscription);
  }

  onSetClient(client: PushClient) {
    this.setState({ clients: { ...this.state.clients, [getServiceKey(client.service)]: client } });
  }

  onRemoveClient({ client, errorText }: { client: PushClient; errorText?: string }) {
    const key = getServiceKey(client.service);
    if (this.state.clients[key] === client) this.setState({ clients: omit(this.state.clients, [key]) });
    this.#tell(errorText);
  }

  onClientDismissed(client: PushClient) {
    const dismissed = toKnownClient(client);
    this.setState({ leftClients: this.state.leftClients.filter((left) => !isSameClient(left, dismissed)) });
    this.#doubtClients(client.id);
  }

  onIdentifyClient({ client, identity }: IdentifiedClient) {
    const known = toKnownClient(client);
    const { leftClients } = this.state;
    if (!leftClients.some((left) => isSameClient(left, known))) return this.preventChange();
    this.setState({
      leftClients: leftClients.map((left) =>
        isSameClient(left, known) ? { ...known, ...(identity && { identity }) } : left,
      ),
    });
  }

  onSubscribed({ subscription, errorText }: SubscriptionAnswer) {
    const { id } = subscription;
    const { subscriptions } = this.state;
    if (subscriptions[id] !== subscription) return; // the user has ended it meanwhile
    this.#tell(errorText);
    if (!errorText) this.#endElsewhere(subscription);
    // One that stays has changed in place, which only a new record tells.
    this.setState({
      subscriptions: subscription.getActive() ? { ...subscriptions } : omit(subscriptions, [id]),
    });
  }

  onUnsubscribed({ subscription, errorText }: SubscriptionAnswer) {
    const { id } = subscription;
    const entry = toEntry(subscription);
    const { subscriptions, ending, savedSubscriptions } = this.state;
    if (ending[getPlace(entry)] !== subscription) return;
    this.setState({ ending: omit(ending, [getPlace(entry)]) });
    const client = PushNotificationsStore.getClient(subscription.service);
    if (client && !errorText) this.#doubtClients(client.id, getServiceKey(client.service));

    const wanted = subscriptions[id];
    const isMoved = wanted !== undefined && getPlace(toEntry(wanted)) !== getPlace(entry);
    if (isMoved && errorText) {
      // The user has asked for nothing. It ends with the next list of the web service.
      this.setState({ savedSubscriptions: [...savedSubscriptions, { ...entry, isEnding: true }] });
      return;
    }
    this.#tell(errorText);
    const isSaved = savedSubscriptions.some(({ key, isEnding }) => key === id && !isEnding);
    if (!subscription.getActive() || isSaved) return;
    this.setState({ subscriptions: { [id]: subscription, ...subscriptions } });
  }

  onFetchServersSuccess({ service }: FetchedServers) {
    const key = getServiceKey(service);
    const { clients, savedClients, leftClients } = this.state;
    const id = savedClients[key]?.id;
    const others = leftClients.filter((left) => !isLeftAt(service, left));
    if (!id && others.length === leftClients.length) return this.preventChange();
    this.setState({
      clients: id ? { [key]: { service, id }, ...clients } : clients,
      savedClients: omit(savedClients, [key]),
      leftClients: others,
    });
  }

  onFetchAnalyticRulesSuccess({ rules }: FetchedAnalyticRules) {
    const { analyticRule } = PushNotificationTypes;
    this.#restore(
      rules.map((rule) => new AnalyticSubscription(rule, getSubscriptionKey(rule, analyticRule))),
    );
  }

  onDisableService(service: KZWEB2.Service) {
    this.#save(getServiceKey(service), 'off');
    this.#leave(service);
    this.#followLinks();
  }

  onDeleteService(service: KZWEB2.Service) {
    this.onDisableService(service);
    const ownKey = getServiceKey(service);
    this.setState({
      savedSubscriptions: this.state.savedSubscriptions.filter(({ serviceKey }) => serviceKey !== ownKey),
    });
  }

  onDisableServer(server: KZWEB2.Server) {
    this.#switchOff(getServerKey(server));
    this.#followLinks();
  }

  /** The next one is notified only of what they may see: that comes back with their own lists. */
  onChangeUser(serverKeys: readonly string[]) {
    for (const key of serverKeys) this.#switchOff(key);
  }

  /** Its web service may list it again, and notifies of it then as before, unless another one does so by now. */
  onDropServer(server: KZWEB2.Server) {
    const leaving = this.#save(getServerKey(server), 'unlisted');
    this.setState({ subscriptions: omit(this.state.subscriptions, leaving.map(idOf)) });
    this.#followLinks();
  }

  #switchOff(serverKey: string) {
    const leaving = this.#save(serverKey, 'off');
    for (const subscription of leaving) subscription.keepLogin();
    this.#end(leaving);
  }

  /** Has the subscriptions of a recorder or a web service come back when it is in use again. */
  #save(ownerKey: string, reason: 'off' | 'unlisted'): readonly Subscription[] {
    const leaving = Object.values(this.state.subscriptions).filter((subscription) =>
      isOwnedBy(getOwnerKey(subscription), [ownerKey]),
    );
    const saved = leaving.map(
      (subscription): SavedSubscription => ({
        ...toEntry(subscription),
        isEnding: false,
        ...(reason === 'off' && { isOff: true }),
      }),
    );
    this.setState({ savedSubscriptions: [...this.state.savedSubscriptions, ...saved] });
    return leaving;
  }

  /** The web service is being told to forget this device, and counts as left until it confirms that. */
  #leave(service: KZWEB2.Service) {
    const key = getServiceKey(service);
    const { clients, subscriptions, ending, savedSubscriptions, savedClients, leftClients } = this.state;
    const client = PushNotificationsStore.getClient(service);
    if (client) {
      this.setState({ leftClients: [...leftClients, toKnownClient(client)] });
    }
    const withoutOwn = (all: Subscriptions): Subscriptions =>
      Object.fromEntries(Object.entries(all).filter(([, { service: own }]) => getServiceKey(own) !== key));
    this.setState({
      clients: omit(clients, [key]),
      subscriptions: withoutOwn(subscriptions),
      ending: withoutOwn(ending),
      savedSubscriptions: savedSubscriptions.map((saved) =>
        saved.serviceKey === key ? { ...saved, isOff: true } : saved,
      ),
      savedClients: omit(savedClients, [key]), // it must not go to another address
    });
  }

  /**
   * A web service that was added twice knows this device by one id, so what ends for one entry may have ended for the other.
   * That one registers anew, and tells everything again.
   */
  #doubtClients(id: string, endedBy?: string) {
    const doubted = mapValues(this.state.clients, (client, key) =>
      client.id === id && key !== endedBy ? { service: client.service, id } : client,
    );
    this.setState({ clients: doubted });
  }

  /** What no web service has ever been asked for is simply gone. */
  #end(subscriptions: readonly Subscription[]) {
    const asked = subscriptions.filter((subscription) => subscription.getActive() || subscription.pending);
    this.setState({
      subscriptions: omit(this.state.subscriptions, subscriptions.map(idOf)),
      ending: { ...this.state.ending, ...byPlace(asked) },
    });
  }

  /** Has any other web service end it that notified of it before. */
  #endElsewhere({ id }: Subscription) {
    const savedSubscriptions = this.state.savedSubscriptions.flatMap((entry) => {
      if (entry.key !== id) return entry;
      return entry.isOff ? [] : { ...entry, isEnding: true };
    });
    this.setState({ savedSubscriptions });
  }

  /** Goes by the links as they are listed now, and by who can notify of them. */
  #followLinks() {
    this.waitFor(ServiceStore, ServerStore, EventMonitoringStore);
    const { subscriptions, ending } = this.state;
    const offers = listLinkOffers();
    const offered = byPlace(offers);
    for (const subscription of [...Object.values(subscriptions), ...Object.values(ending)]) {
      const offer = offered[getPlace(toEntry(subscription))];
      if (offer && subscription instanceof EventMonitorSubscription) subscription.follow(offer.getLink());
    }
    this.#restore(offers);
  }

  #restore(offers: readonly Subscription[]) {
    const { subscriptions, savedSubscriptions } = this.state;
    const isWanted = (key: string) => Object.hasOwn(subscriptions, key);
    const { wanted, ending, left } = takeUp(savedSubscriptions, offers, isWanted);
    if (wanted.length + ending.length === 0) return this.preventChange();
    for (const found of [...wanted, ...ending]) found.setActive(true);
    this.#end(wanted.flatMap(({ id }) => subscriptions[id] ?? []));
    this.setState({
      subscriptions: { ...this.state.subscriptions, ...byId(wanted) },
      ending: { ...this.state.ending, ...byPlace(ending) },
      savedSubscriptions: left,
    });
  }

  #tell(errorText: string | undefined) {
    if (errorText) this.setState({ errors: errorText });
  }

  static readonly storageKey = 'pushNotifications';

  static toStorageData(): StoredDocument {
    const { clients, savedClients, ending, savedSubscriptions, leftClients } =
      PushNotificationsStore.getState();
    const knownClients = { ...savedClients, ...mapValues(clients, toKnownClient) };
    const entries = [
      ...listWantedEntries(),
      ...savedSubscriptions.filter(({ isEnding }) => isEnding),
      ...Object.values(ending).map((subscription) => ({ ...toEntry(subscription), isEnding: true })),
    ];
    return {
      subscriptions: uniqBy(entries, getPlace),
      clientIds: Object.entries(knownClients).map(([serviceKey, client]) => ({ ...client, serviceKey })),
      leftClients,
    };
  }

  /** As what the web services know this device, and what they are still to end for it, is no part of a backup. */
  static toExportData(): StoredDocument {
    return { subscriptions: listWantedEntries() };
  }

  /** Whether this device can be notified at all: the push network knows it. */
  static getEnabled(): boolean {
    return PushNotificationsStore.getState().registration !== undefined;
  }

  /** Whether there is anything to choose from. What the user has chosen stays in reach when the phone allows none any more. */
  static isOffered(): boolean {
    return PushNotificationsStore.getEnabled() || (PushNotificationsStore.hasWanted() && canPush());
  }

  /** Whether the user counts on any notification. */
  static hasWanted(): boolean {
    const { subscriptions, savedSubscriptions } = PushNotificationsStore.getState();
    return Object.keys(subscriptions).length > 0 || savedSubscriptions.some(isInForce);
  }

  static getErrors(): string {
    return PushNotificationsStore.getState().errors;
  }

  /** What the notification that the user has opened last is waiting for. */
  static getAwaitedEvent(): AwaitedEvent {
    return PushNotificationsStore.getState().awaited;
  }

  /** What the user wants to be notified of, be it listed or not. The key of its web service is empty where it isn't known. */
  static getWanted(type: PushNotificationType): readonly Wanted[] {
    return listWantedEntries().filter((entry) => entry.type === type);
  }

  static getActiveSubscriptions(): readonly Subscription[] {
    return listSubscriptions().filter((subscription) => subscription.getActive());
  }

  /** Whether a web service goes on notifying of something that its recorders have yet to list. */
  static isNotifiedUnlisted(service: KZWEB2.Service): boolean {
    const key = getServiceKey(service);
    return PushNotificationsStore.getState().savedSubscriptions.some(
      (saved) => saved.serviceKey === key && isInForce(saved),
    );
  }

  /** This device, as a web service knows it; also since an earlier run. */
  static getClient(service: KZWEB2.Service): PushClient | undefined {
    const { clients, savedClients } = PushNotificationsStore.getState();
    const key = getServiceKey(service);
    const id = clients[key]?.id ?? savedClients[key]?.id;
    return id ? { service, id } : undefined;
  }

  /** Whether the web service was added twice, and knows this device by the same id for its other entry. */
  static isSharedClient({ service, id }: PushClient): boolean {
    const { clients, savedClients } = PushNotificationsStore.getState();
    const others = omit({ ...savedClients, ...clients }, [getServiceKey(service)]);
    return Object.values(others).some((other) => other.id === id);
  }

  /** As what a web service knew this device when the user left it, and may not have heard of that. */
  static getLeftClients(service: KZWEB2.Service): readonly PushClient[] {
    const left = PushNotificationsStore.getState().leftClients.filter((each) => isLeftAt(service, each));
    return left.map(({ id }) => ({ service, id }));
  }

  /** The same for web services that nobody is going to connect to, and that can be told from others. */
  static getForsakenClients(): readonly LeftClient[] {
    const services = ServiceStore.getEnabledServices();
    return PushNotificationsStore.getState().leftClients.filter(
      (left) => left.identity && !services.some((service) => isLeftAt(service, left)),
    );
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

const idOf = ({ id }: Subscription) => id;

/** A recorder that was out of reach when it was switched off has left what is saved as it was. */
const isInForce = (saved: SavedSubscription) =>
  !saved.isEnding && !saved.isOff && !ServerStore.isSwitchedOff(saved.ownerKey) && !isGone(saved);

/** One that was added twice, and is out of reach at the address that the user has deleted, can be told at the other. */
const isLeftAt = (service: KZWEB2.Service, { address, id }: KnownClient) =>
  address === service.hostUrl || id === PushNotificationsStore.getClient(service)?.id;

/** All that the user wants, be its link or rule not fetched. What moves to another web service counts as where it was until then. */
const listWantedEntries = (): readonly Wanted[] => {
  const { subscriptions, savedSubscriptions } = PushNotificationsStore.getState();
  const saved = savedSubscriptions
    .filter(({ isEnding }) => !isEnding)
    .map((each) => omit(each, ['isEnding']));
  return uniqBy([...saved, ...Object.values(subscriptions).map(toEntry)], ({ key }) => key);
};

const byId = (subscriptions: readonly Subscription[]): Subscriptions =>
  Object.fromEntries(subscriptions.map((subscription) => [subscription.id, subscription]));

const listSubscriptions = () => Object.values(PushNotificationsStore.getState().subscriptions);
