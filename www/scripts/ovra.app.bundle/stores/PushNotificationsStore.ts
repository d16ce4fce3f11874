import { difference, mapValues, omit, uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import AnalyticActions, { type FetchedAnalyticRules } from '../actions/AnalyticActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import PushNotificationsActions, {
  type AwaitedEvent,
  type SubscriptionAnswer,
} from '../actions/PushNotificationsActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions, { type FetchedServers } from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { AnalyticSubscription } from '../libs/push/AnalyticSubscription';
import { EventMonitorSubscription } from '../libs/push/EventMonitorSubscription';
import type { Subscription } from '../libs/push/Subscription';
import {
  type PushClient,
  type PushNotificationType,
  PushNotificationTypes,
  type PushRegistration,
} from '../types/PushNotificationTypes';
import { documentsIn, flagIn, memberOf, type StoredDocument, textIn } from '../types/StoredDocument';
import { getServerKey, getServiceKey, getSubscriptionKey, isOwnedBy } from '../types/StoreUtils';
import EventMonitoringStore from './EventMonitoringStore';
import { getLinkSideKey, getLinkSideServer } from './eventMonitoring/linkSides';
import { PersistedStoreModel } from './PersistedStoreModel';
import ServerStore from './ServerStore';

type Subscriptions = Readonly<Record<string, Subscription>>;

/** What the user wants to be notified of, by its subscription key. */
type Wanted = {
  key: string;
  type: PushNotificationType;
  /** That of its web service, which a link's own key doesn't tell. */
  serviceKey: string;
};

/** A subscription whose link or rule has yet to be fetched. */
type SavedSubscription = Wanted & {
  /** Whether the user has ended it, or another web service notifies of it now, and this one may not have heard. */
  isEnding: boolean;
  /** Whether the web service has ended it, since its recorder or the whole web service was switched off. */
  isOff?: true;
};

/** As what the web service of an address knows this device. Earlier versions have stored no address with some. */
type KnownClient = { address: string; id: string };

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
  /** What web services may go on notifying, since they couldn't be reached when the user left them. */
  leftClients: readonly KnownClient[];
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
      onSubscribed: PushNotificationsActions.subscribed,
      onUnsubscribed: PushNotificationsActions.unsubscribed,
      onFetchServersSuccess: ServiceActions.fetchServersSuccess,
      onFetchAnalyticRulesSuccess: AnalyticActions.fetchAnalyticRulesSuccess,
      onFetchProfilesSuccess: EventMonitoringActions.fetchProfilesSuccess,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
      onDisableServer: ServerActions.disableServer,
      onDropServer: ServerActions.dropServer,
      onForgetIds: HostDeviceActions.forgetIds,
    });
  }

  onLoadStorageData(document: StoredDocument) {
    const saved = documentsIn(document, 'subscriptions').flatMap((entry): SavedSubscription[] => {
      const [key, type] = [textIn(entry, 'key'), memberOf(PushNotificationTypes, entry.type)];
      const [serviceKey, isEnding] = [textIn(entry, 'serviceKey'), flagIn(entry, 'isEnding')];
      const isOff = flagIn(entry, 'isOff');
      return key && type ? [{ key, type, serviceKey, isEnding, ...(isOff && { isOff }) }] : [];
    });
    const savedClients = documentsIn(document, 'clientIds').map((entry) => [
      textIn(entry, 'serviceKey'),
      readClient(entry),
    ]);
    this.setState({
      savedSubscriptions: uniqBy(saved, getPlace),
      savedClients: Object.fromEntries(savedClients),
      leftClients: documentsIn(document, 'leftClients').map(readClient),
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
    if (Object.hasOwn(this.state.subscriptions, id)) return this.preventChange();
    this.setState({
      subscriptions: { ...this.state.subscriptions, [id]: subscription },
      savedSubscriptions: this.state.savedSubscriptions.filter(
        (saved) => saved.key !== id || (saved.isEnding && !isAt(saved, subscription)),
      ),
    });
  }

  onRemoveSubscription(subscription: Subscription) {
    if (this.state.subscriptions[subscription.id] !== subscription) return this.preventChange();
    this.#end([subscription]);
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
    const { address, id } = toKnownClient(client);
    const isDismissed = (left: KnownClient) => left.id === id && left.address === address;
    this.setState({ leftClients: this.state.leftClients.filter((left) => !isDismissed(left)) });
    this.#doubtClients(id);
  }

  onSubscribed({ subscription, errorText }: SubscriptionAnswer) {
    const { id } = subscription;
    const { subscriptions } = this.state;
    if (subscriptions[id] !== subscription) return; // the user has ended it meanwhile
    this.#tell(errorText);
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

  onFetchProfilesSuccess() {
    this.waitFor(EventMonitoringStore); // it joins what several recorders know of one link
    const { subscriptions, ending } = this.state;
    const offers = byPlace(listOffers());
    for (const subscription of [...Object.values(subscriptions), ...Object.values(ending)]) {
      const offer = offers[getPlace(toEntry(subscription))];
      if (offer && subscription instanceof EventMonitorSubscription) subscription.follow(offer.getLink());
    }
    this.#restoreLinks();
  }

  onFetchAnalyticRulesSuccess({ rules }: FetchedAnalyticRules) {
    const { analyticRule } = PushNotificationTypes;
    this.#restore(analyticRule, () =>
      rules.map((rule) => new AnalyticSubscription(rule, getSubscriptionKey(rule, analyticRule))),
    );
  }

  onDisableService(service: KZWEB2.Service) {
    this.#save(getServiceKey(service), 'off');
    this.#leave(service);
    this.#restoreLinks();
  }

  onDeleteService(service: KZWEB2.Service) {
    this.onDisableService(service);
    const ownKey = getServiceKey(service);
    const isOwn = ({ key, serviceKey }: SavedSubscription) =>
      serviceKey === ownKey || isOwnedBy(key, [ownKey]); // earlier versions have stored a rule's key alone
    this.setState({
      savedSubscriptions: this.state.savedSubscriptions.filter((saved) => !isOwn(saved)),
    });
  }

  onDisableServer(server: KZWEB2.Server) {
    const leaving = this.#save(getServerKey(server), 'off');
    for (const subscription of leaving) subscription.keepLogin();
    this.#end(leaving);
    this.#restoreLinks();
  }

  /** Its web service may list it again, and notifies of it then as before, unless another one does so by now. */
  onDropServer(server: KZWEB2.Server) {
    const leaving = this.#save(getServerKey(server), 'unlisted');
    this.setState({ subscriptions: omit(this.state.subscriptions, leaving.map(idOf)) });
    this.#restoreLinks();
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
    const { clients, subscriptions, ending, savedClients, leftClients } = this.state;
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

  /** Has a link's notifications come from any web service that lists its recorder, when the one before doesn't any more. */
  #restoreLinks() {
    this.waitFor(ServerStore, EventMonitoringStore);
    this.#restore(PushNotificationTypes.eventMonitoring, listOffers);
  }

  /** Takes up the saved subscriptions to what is known now: where it was, or else where it can be had. */
  #restore(type: PushNotificationType, list: () => readonly Subscription[]) {
    const saved = this.state.savedSubscriptions.filter((each) => each.type === type);
    if (saved.length === 0) return this.preventChange();
    const offered = list();
    const [wanted, ending]: [Subscription[], Subscription[]] = [[], []];
    const left = this.state.savedSubscriptions.flatMap((entry): SavedSubscription | readonly [] => {
      const offers = offered.filter(({ id }) => id === entry.key);
      const own = offers.find((offer) => isAt(entry, offer));
      const found = own ?? (entry.isEnding ? undefined : offers[0]);
      if (!found) return entry;
      found.setActive(true);
      (entry.isEnding ? ending : wanted).push(found);
      return own || entry.isOff ? [] : { ...entry, isEnding: true };
    });
    if (wanted.length + ending.length === 0) return this.preventChange();
    this.setState({
      subscriptions: { ...this.state.subscriptions, ...byId(wanted) },
      ending: { ...this.state.ending, ...byPlace(difference(ending, wanted)) },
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
    return { subscriptions: uniqBy(listWantedEntries(), ({ key }) => key) };
  }

  /** Whether this device can be notified at all: the push network knows it. */
  static getEnabled(): boolean {
    return PushNotificationsStore.getState().registration !== undefined;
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
      ({ serviceKey, isEnding, isOff }) => serviceKey === key && !isEnding && !isOff,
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

const readClient = (entry: StoredDocument): KnownClient => ({
  address: textIn(entry, 'address'),
  id: textIn(entry, 'id'),
});

const toKnownClient = ({ service, id }: PushClient): KnownClient => ({ address: service.hostUrl, id });

/** One that was added twice, and is out of reach at the address that the user has deleted, can be told at the other. */
const isLeftAt = (service: KZWEB2.Service, { address, id }: KnownClient) =>
  address === service.hostUrl || id === PushNotificationsStore.getClient(service)?.id;

const toEntry = ({ id, type, service }: Subscription) => ({
  key: id,
  type,
  serviceKey: getServiceKey(service),
});

/** All that the user wants, be its link or rule not fetched. */
const listWantedEntries = (): readonly Wanted[] => {
  const { subscriptions, savedSubscriptions } = PushNotificationsStore.getState();
  const saved = savedSubscriptions.filter(({ isEnding }) => !isEnding);
  return [...Object.values(subscriptions).map(toEntry), ...saved.map((each) => omit(each, ['isEnding']))];
};

/** Tells apart what several web services can notify of. */
const getPlace = ({ key, serviceKey }: Pick<Wanted, 'key' | 'serviceKey'>) => `${serviceKey} ${key}`;

/** Earlier versions have stored no web service. */
const isAt = ({ serviceKey }: SavedSubscription, { service }: Subscription) =>
  !serviceKey || serviceKey === getServiceKey(service);

const byPlace = <Kind extends Subscription>(subscriptions: readonly Kind[]): Readonly<Record<string, Kind>> =>
  Object.fromEntries(subscriptions.map((subscription) => [getPlace(toEntry(subscription)), subscription]));

const byId = (subscriptions: readonly Subscription[]): Subscriptions =>
  Object.fromEntries(subscriptions.map((subscription) => [subscription.id, subscription]));

const listSubscriptions = () => Object.values(PushNotificationsStore.getState().subscriptions);

/** That of the recorder whose events they are, or else of the web service. */
function getOwnerKey(subscription: Subscription): string {
  if (subscription instanceof AnalyticSubscription) return getServerKey(subscription.server);
  const source = subscription instanceof EventMonitorSubscription && subscription.getLink().source;
  return (source && getLinkSideKey(source)) || getServiceKey(subscription.service);
}

/** What can be had now about links: each from every web service that has the recorder in use on which it begins. */
const listOffers = (): readonly EventMonitorSubscription[] =>
  EventMonitoringStore.getProfiles()
    .flatMap(({ events }) => events)
    .flatMap((link) =>
      EventMonitoringStore.getLinkSources(link.guid).flatMap((source) => {
        const server = getLinkSideServer(source);
        if (!server || !ServerStore.isEnabled(server)) return [];
        const own = Object.assign(new KZWEB2.EventMonitorLink(), link, { source, service: server.service });
        return new EventMonitorSubscription(
          own,
          getSubscriptionKey(own, PushNotificationTypes.eventMonitoring),
        );
      }),
    );
