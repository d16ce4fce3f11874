import { steadyNow } from '@brinmoor/chain';
import { noop } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import EventMonitoringActions, {
  type EventContent,
  type FetchedProfiles,
  type HeardEvent,
  type OpenedEvent,
} from '../actions/EventMonitoringActions';
import ServerActions, { type ServerLogin } from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { memoiseLast } from '../libs/memoiseLast';
import { type ListSortType, ListSortTypes, sortItems } from '../libs/SortUtils';
import type {
  EventPart,
  Gap,
  HeldEvents,
  Occurrence,
  ReceivedEvent,
  ReceivedEvents,
} from '../types/Occurrence';
import {
  documentIn,
  documentsIn,
  flagIn,
  numberIn,
  type StoredDocument,
  textIn,
  textsIn,
} from '../types/StoredDocument';
import {
  getServerKey,
  getServiceKey,
  isOwnedBy,
  isServerKeyForService,
  withoutOwners,
} from '../types/StoreUtils';
import ClockStore from './ClockStore';
import {
  type ActiveProfile,
  followName,
  type Reporters,
  withLinksOf,
  withReport,
} from './eventMonitoring/activeProfile';
import { beginsOn, withCopies } from './eventMonitoring/copiedLinks';
import {
  type ActiveEvent,
  type ActiveEvents,
  allDefault,
  type EventState,
  getEventPart,
  limitEvents,
  listWaiting,
  noneActive,
  withEvents,
  withHeldEvents,
  withListedLinks,
  withoutEvents,
  withoutOldEvents,
  withoutTarget,
  withShownEvents,
  withTargets,
} from './eventMonitoring/events';
import { type KeptEvent, listKept, MAX_KEPT, readKept, withKept } from './eventMonitoring/keptEvents';
import { noteLinkSides } from './eventMonitoring/linkSides';
import { isSameList, listSources, mergeProfiles } from './eventMonitoring/mergeProfiles';
import {
  createOccurrences,
  createOpened,
  findClearStart,
  findNew,
  GLANCE,
  getEndTime,
  getSourceKey,
  isOver,
  isUnread,
  listNotified,
  MEMORY,
  timesOf,
  withLeads,
  withRead,
  withShown,
  withTurn,
} from './eventMonitoring/occurrences';
import { forgetWithOwner } from './owners';
import PanelStore from './PanelStore';
import { PersistedStoreModel } from './PersistedStoreModel';
import ServerStore from './ServerStore';
import ServiceStore from './ServiceStore';
import { getUserMark } from './server/users';
import { withListOf } from './withListOf';

type State = EventState & {
  /** As each recorder has sent them, by server key. They never change. */
  profiles: Readonly<Record<string, readonly KZWEB2.EventMonitorProfile[]>>;
  activeProfile?: ActiveProfile;
  reporters: Reporters;
  /** The mark of whoever has logged in to a recorder last, by server key: its events are theirs. */
  users: Readonly<Record<string, number>>;
  /** Whether the user lets the active profile play. */
  isPlaying: boolean;
  /** What the user sees and hears in place of their own view and microphone. */
  shown: ActiveEvents;
  /** Whether the web services answer when they are asked for events. */
  isReceiving: boolean;
} & Kept;

/** What the next start has to know of the events of the active profile, beside those that are listed. */
type Kept = {
  /** Unread events of an earlier run whose links no recorder has listed yet. */
  kept: readonly KeptEvent[];
  /** Until when no event can have been missed, by the clock of this device. */
  heardUntil?: Date;
  gap?: Gap;
};

const nothingReceived: EventState & Kept = {
  occurrences: [],
  active: noneActive,
  isListCut: false,
  kept: [],
  heardUntil: undefined,
  gap: undefined,
};

/** The event-monitoring profiles, the one that runs on the live page, and the events that its links have raised. */
class EventMonitoringStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      {
        ...nothingReceived,
        profiles: {},
        reporters: {},
        users: {},
        isPlaying: false,
        shown: noneActive,
        isReceiving: true,
      },
      EventMonitoringStoreModel.storageKey,
      EventMonitoringActions.loadStorageData,
    );
    this.bindListeners({
      onFetchProfilesSuccess: EventMonitoringActions.fetchProfilesSuccess,
      onSetActiveProfile: EventMonitoringActions.setActiveProfile,
      onDeleteActiveProfile: EventMonitoringActions.deleteActiveProfile,
      onSetPlaying: EventMonitoringActions.setPlaying,
      onAddReceivedEvents: EventMonitoringActions.addReceivedEvents,
      onDeleteReceivedEvent: EventMonitoringActions.deleteReceivedEvent,
      onDeleteReceivedEvents: EventMonitoringActions.deleteReceivedEvents,
      onEndOldEvents: EventMonitoringActions.endOldEvents,
      onHoldEvents: EventMonitoringActions.holdEvents,
      onNoteShownEvents: EventMonitoringActions.noteShownEvents,
      onAcknowledgeReceivedEvent: EventMonitoringActions.acknowledgeReceivedEvent,
      onReadEvents: EventMonitoringActions.readEvents,
      onSetActiveProfileEvent: EventMonitoringActions.setActiveProfileEvent,
      onDeleteActiveProfileEvent: EventMonitoringActions.deleteActiveProfileEvent,
      onOpenEvent: EventMonitoringActions.openEvent,
      onShowEvent: EventMonitoringActions.showEvent,
      onHearEvent: EventMonitoringActions.hearEvent,
      onPassOverEvent: EventMonitoringActions.passOverEvent,
      onReconsiderEvents: EventMonitoringActions.reconsiderEvents,
      onSetReceiving: EventMonitoringActions.setReceiving,
      onNoteHeard: EventMonitoringActions.noteHeard,
      onNoteGap: EventMonitoringActions.noteGap,
      onRestoreLive: EventMonitoringActions.restoreLive,
      onPerformLoginSuccess: ServerActions.performLoginSuccess,
      onDisableServer: ServerActions.disableServer,
      onDeleteService: ServiceActions.deleteService,
    });
    this.bindAction(ApplicationActions.setRunState, noop); // has its document written, for the last time in many a run
    forgetWithOwner(this, 'profiles');
    ClockStore.listen(() => this.setState({ occurrences: withLeads(this.state.occurrences) }));
  }

  onLoadStorageData(document: StoredDocument) {
    const name = textIn(document, 'activeProfileName');
    const activeProfile = name ? { name, guids: textsIn(document, 'activeLinks') } : undefined;
    const isPlaying = activeProfile !== undefined && flagIn(document, 'playing', true);
    const reporters = activeProfile ? readReporters(document) : {};
    this.setState({ ...nothingReceived, activeProfile, isPlaying, reporters, users: readUsers(document) });
    if (activeProfile) this.setState({ active: allDefault, ...readReceived(document) });
  }

  onFetchProfilesSuccess({ server, profiles }: FetchedProfiles) {
    const key = getServerKey(server);
    noteLinkSides(server.service, profiles);
    const { activeProfile: before, reporters, profiles: known } = this.state;
    // The list comes twice a minute while a profile runs, and has hardly ever changed.
    const isSame = isSameList(known[key], profiles);
    const activeProfile = before && !isSame ? followName(before, profiles) : before;
    const isNewReporter = !(key in reporters) && profiles.some(({ name }) => name === activeProfile?.name);
    if (isSame && !isNewReporter) return this.preventChange();
    this.setState({
      activeProfile,
      profiles: isSame ? known : withListOf(server, profiles, known),
      reporters: withReport(reporters, key, activeProfile?.name, profiles),
    });
    const listed = EventMonitoringStore.getActiveProfile();
    if (!activeProfile || !listed) return;
    this.setState({
      activeProfile: withLinksOf(activeProfile, listed),
      ...withListedLinks(this.state, EventMonitoringStore.getActiveLinks()),
    });
    if (this.state.kept.length === 0) return;
    this.setState(withKept(this.state, EventMonitoringStore.getActiveLinks()));
    this.setState(limitEvents(this.state));
  }

  onSetActiveProfile(profile: KZWEB2.EventMonitorProfile) {
    const { name } = profile;
    if (name === this.state.activeProfile?.name) return this.preventChange();
    const reporters = Object.entries(this.state.profiles).reduce<Reporters>(
      (known, [key, profiles]) => withReport(known, key, name, profiles),
      {},
    );
    this.setState({
      ...nothingReceived,
      active: allDefault,
      activeProfile: withLinksOf({ name, guids: [] }, profile),
      reporters,
      isPlaying: true,
    });
  }

  onDeleteActiveProfile() {
    this.setState({ ...nothingReceived, activeProfile: undefined, reporters: {}, isPlaying: false });
  }

  onSetPlaying(isPlaying: boolean) {
    this.setState({ isPlaying });
  }

  /** What belongs to another profile comes too late. */
  onAddReceivedEvents({ events, ...times }: ReceivedEvents) {
    const profile = EventMonitoringStore.getActiveProfile();
    const guids = new Set(profile?.events.map(({ guid }) => guid));
    const own = events.filter(({ eventLink }) => eventLink && guids.has(eventLink.guid));
    if (!profile || own.length === 0) return this.preventChange();
    const added = createOccurrences({ events: own, ...times }, profile.showEventsList);
    this.setState(withEvents(this.state, profile, added));
  }

  onDeleteReceivedEvent(event: KZWEB2.EventMonitorLinkEvent) {
    this.#end((occurrence) => occurrence.event === event);
  }

  onDeleteReceivedEvents(events: readonly KZWEB2.EventMonitorLinkEvent[]) {
    const cleared = new Set(events);
    this.#end(({ event }) => cleared.has(event));
    if (listEvents(this.state.occurrences).length === 0) this.setState({ gap: undefined });
  }

  onEndOldEvents() {
    const profile = EventMonitoringStore.getActiveProfile();
    this.setState(withoutOldEvents(this.state, profile, this.state.shown));
  }

  onHoldEvents(held: HeldEvents) {
    this.setState({ occurrences: withHeldEvents(this.state, held) });
  }

  onNoteShownEvents(events: readonly KZWEB2.EventMonitorLinkEvent[]) {
    this.setState(withShownEvents(this.state, events));
  }

  onAcknowledgeReceivedEvent(event: KZWEB2.EventMonitorLinkEvent) {
    const occurrences = this.state.occurrences.map((each) =>
      each.event === event ? { ...each, isOpened: true as const } : each,
    );
    this.setState({ occurrences: withRead(occurrences, (each) => each === event) });
  }

  onReadEvents(events: readonly KZWEB2.EventMonitorLinkEvent[]) {
    const read = new Set(events);
    this.setState({ occurrences: withRead(this.state.occurrences, (event) => read.has(event)) });
  }

  onSetActiveProfileEvent(event: KZWEB2.EventMonitorLinkEvent) {
    const part = getEventPart(event);
    if (!part) return this.preventChange();
    const { active, occurrences } = this.state;
    const chosen: ActiveEvent = { kind: 'event', event, since: steadyNow(), isChosen: true };
    this.setState({
      active: { ...active, [part]: chosen },
      occurrences: withTurn(occurrences, event),
      isPlaying: true,
    });
  }

  /** Whoever sends an event away that is before them has seen it, however soon that is. */
  onDeleteActiveProfileEvent(part: EventPart) {
    const { active, occurrences } = this.state;
    const now = active[part];
    const shown = now.kind === 'event' && occurrences.find(({ event }) => event === now.event);
    const isSeen = shown && shown.progress.kind === 'shown';
    this.setState({
      active: { ...active, [part]: { kind: 'none' } },
      occurrences: isSeen ? withRead(occurrences, (event) => event === shown.event) : occurrences,
    });
  }

  /** Whoever opens an event goes on with the profile that runs, whichever has its link: what is unread there stays. */
  onOpenEvent({ event, time }: OpenedEvent) {
    const own = event.eventLink?.profile;
    if (!own) return this.preventChange();
    if (!this.state.activeProfile) this.onSetActiveProfile(own);
    const { occurrences } = this.state;
    const [known] = listNotified(occurrences, event, time);
    const opened = known?.event ?? event;
    const isListed = (EventMonitoringStore.getActiveProfile() ?? own).showEventsList;
    if (!known) this.setState({ occurrences: [...occurrences, createOpened(event, time, isListed)] });
    if (getEventPart(opened)) return this.onSetActiveProfileEvent(opened);
    // The notification has said all that there is to know.
    const begun = withTurn(this.state.occurrences, opened);
    this.setState({ occurrences: withRead(begun, (each) => each === opened) });
  }

  onShowEvent({ event }: EventContent) {
    this.#note('picture', event);
  }

  onHearEvent({ event }: HeardEvent) {
    this.#note('sound', event);
  }

  onPassOverEvent(event: KZWEB2.EventMonitorLinkEvent) {
    const part = getEventPart(event);
    if (!part || EventMonitoringStore.getActiveEvent(part) !== event) return this.preventChange();
    const profile = EventMonitoringStore.getActiveProfile();
    this.setState(withoutTarget(this.state, part, profile, this.state.shown));
  }

  onReconsiderEvents(events: readonly KZWEB2.EventMonitorLinkEvent[]) {
    this.setState(withTargets(this.state, EventMonitoringStore.getActiveProfile(), events));
  }

  onSetReceiving(isReceiving: boolean) {
    this.setState({ isReceiving });
  }

  /** It is told once a second. Only once a minute it is worth writing down. */
  onNoteHeard(heardUntil: Date) {
    const toMinute = (time = new Date(0)) => Math.floor(time.getTime() / 60_000);
    const isWritten = toMinute(this.state.heardUntil) === toMinute(heardUntil);
    this.setState({ heardUntil });
    if (isWritten) this.changeSilently();
  }

  /** One time span tells of all gaps, however many there are in a night. */
  onNoteGap({ from, until }: Gap) {
    const { gap } = this.state;
    this.setState({
      gap: {
        from: gap && gap.from < from ? gap.from : from,
        until: gap && gap.until > until ? gap.until : until,
      },
    });
  }

  onRestoreLive() {
    this.#note('picture');
  }

  /** What somebody else was told is none of the business of whoever has logged in now. A mistyped name has cost nothing. */
  onPerformLoginSuccess({ server }: ServerLogin) {
    const key = getServerKey(server);
    const user = getUserMark(server);
    const before = this.state.users[key];
    if (before === user) return this.preventChange();
    if (before !== undefined) this.#forgetEventsOf(key);
    this.setState({ users: { ...this.state.users, [key]: user } });
  }

  /** Whoever switches off the last recorder that has reported the active profile may do so by mistake: it goes on with that. */
  onDisableServer(server: KZWEB2.Server) {
    const left = withoutOwners(this.state.reporters, getServerKey(server));
    if (Object.keys(left).length > 0) this.setState({ reporters: left });
  }

  /** The active profile ends with the last recorder that has reported it. */
  onDeleteService(service: KZWEB2.Service) {
    const key = getServiceKey(service);
    const left = withoutOwners(this.state.reporters, key);
    const isLast = left !== this.state.reporters && Object.keys(left).length === 0;
    if (isLast) this.onDeleteActiveProfile();
    else this.setState({ reporters: left });
    this.#forgetEventsOf(key);
  }

  /** @param event what the live page has from now on; without one it is the user's own */
  #note(part: EventPart, event?: KZWEB2.EventMonitorLinkEvent) {
    const { active, shown } = this.state;
    const isUnknown = active[part].kind === 'none';
    const known: ActiveEvent =
      event && isUnknown ? { kind: 'event', event, since: steadyNow() } : active[part];
    this.setState({ shown: { ...shown, [part]: event ? known : { kind: 'none' } } });
  }

  #end(hasEnded: Parameters<typeof withoutEvents>[3]) {
    const profile = EventMonitoringStore.getActiveProfile();
    this.setState(withoutEvents(this.state, profile, this.state.shown, hasEnded));
  }

  #forgetEventsOf(ownerKey: string) {
    const { kept, users } = this.state;
    this.#end(({ event }) => isOwnedBy(getSourceKey(event) ?? '', [ownerKey]));
    this.setState({
      kept: kept.filter(({ serverKey }) => !isOwnedBy(serverKey, [ownerKey])),
      users: withoutOwners(users, ownerKey),
    });
  }

  static readonly storageKey = 'eventMonitoring';

  static toStorageData(): StoredDocument {
    const { occurrences, kept, isListCut, heardUntil, gap, users } = EventMonitoringStore.getState();
    const unread = [...kept, ...getUnread(occurrences)];
    return {
      ...EventMonitoringStore.toExportData(),
      unread: unread.slice(-MAX_KEPT),
      isListCut: isListCut || unread.length > MAX_KEPT,
      heardUntil: heardUntil?.getTime(),
      gap: gap && { from: gap.from.getTime(), until: gap.until.getTime() },
      users: Object.entries(users).map(([serverKey, mark]) => ({ serverKey, mark })),
    };
  }

  /** Whoever restores a backup begins a night of their own. */
  static toExportData(): StoredDocument {
    const { activeProfile, isPlaying, reporters } = EventMonitoringStore.getState();
    return {
      activeProfileName: activeProfile?.name,
      activeLinks: activeProfile?.guids,
      playing: isPlaying,
      reporters: Object.entries(reporters).map(([serverKey, links]) => ({ serverKey, links })),
    };
  }

  /** Each name once, whichever recorders have it. Those that show whole views come first, unless they are sorted. */
  static getProfiles(sort?: ListSortType): readonly KZWEB2.EventMonitorProfile[] {
    return sortProfiles(getMerged(EventMonitoringStore.getState().profiles), sort);
  }

  static getProfile(name: string): KZWEB2.EventMonitorProfile | undefined {
    return getMerged(EventMonitoringStore.getState().profiles).find((profile) => profile.name === name);
  }

  /**
   * The link as it is listed now, whatever its profile is called.
   *
   * @param serial the serial number of the recorder on which it begins, where that is known: others may have copies
   */
  static getLink(guid: string, serial = ''): KZWEB2.EventMonitorLink | undefined {
    const { profiles } = EventMonitoringStore.getState();
    const isNamed = (link: KZWEB2.EventMonitorLink) => link.guid === guid;
    return EventMonitoringStore.getProfiles()
      .filter(({ events }) => events.some(isNamed))
      .flatMap((profile) => (serial ? withCopies(profile, profiles) : profile.events))
      .find((link) => isNamed(link) && beginsOn(link.source, serial));
  }

  /**
   * What triggers a link, once for each web service that lists its recorder. `getLinkSideServer` tells which recorder that is
   * there, and so which web service can be asked about the link.
   */
  static getLinkSources(guid: string): readonly KZWEB2.EventMonitorLinkSource[] {
    return getSources(EventMonitoringStore.getState().profiles).get(guid) ?? [];
  }

  static getActiveProfileName(): string | undefined {
    return EventMonitoringStore.getState().activeProfile?.name;
  }

  /** Nothing while no recorder has reported a profile of the active name. */
  static getActiveProfile(): KZWEB2.EventMonitorProfile | undefined {
    const name = EventMonitoringStore.getActiveProfileName();
    return name === undefined ? undefined : EventMonitoringStore.getProfile(name);
  }

  /** The links of the active profile, with their copies on other recorders: whatever can raise events. */
  static getActiveLinks(): readonly KZWEB2.EventMonitorLink[] {
    const profile = EventMonitoringStore.getActiveProfile();
    return profile ? getLinks(profile, EventMonitoringStore.getState().profiles) : [];
  }

  /**
   * The recorders in use, by key, that are logged out or not even listed while links of the active profile begin there of which
   * nobody else can tell. Whoever has removed one for good switches it off before, or runs the profile anew.
   */
  static getMissingReporters(): readonly string[] {
    const { profiles, reporters } = EventMonitoringStore.getState();
    const services = ServiceStore.getEnabledServices();
    return ServerStore.getEnabledKeys().filter(
      (key) =>
        !(key in profiles) &&
        reporters[key]?.some((guid) => !hasSource(guid, key)) &&
        services.some((service) => isServerKeyForService(key, service)),
    );
  }

  /** What the active profile shows, or would show if it weren't paused. The default link counts as an event, too. */
  static getActiveEvent(part: EventPart): KZWEB2.EventMonitorLinkEvent | undefined {
    const active = EventMonitoringStore.getState().active[part];
    if (active.kind === 'event') return active.event;
    const event =
      active.kind === 'default' ? getDefaultEvent(EventMonitoringStore.getActiveProfile()) : undefined;
    return event && getEventPart(event) === part ? event : undefined;
  }

  /** Whether the active microphone has come after the active picture. */
  static isSoundNewest(): boolean {
    const { picture, sound } = EventMonitoringStore.getState().active;
    return sound.kind === 'event' && (picture.kind !== 'event' || sound.since > picture.since);
  }

  /** What the list of events holds, the oldest first. */
  static getReceivedEvents(): readonly ReceivedEvent[] {
    return listEvents(EventMonitoringStore.getState().occurrences);
  }

  /** The listed event that has come last. Once that is over or no news any more, none before it takes its place. */
  static getLatestEvent(): KZWEB2.EventMonitorLinkEvent | undefined {
    const latest = EventMonitoringStore.getState().occurrences.at(-1);
    const isNews = latest?.isListed && !isOver(latest) && latest.happenedBy >= steadyNow() - MEMORY;
    return isNews ? latest.event : undefined;
  }

  /** Those events that an answer brings for the first time, which tells of all that has happened since a certain time. */
  static findNewEvents(
    told: readonly KZWEB2.EventMonitorLinkEvent[],
    since: number,
  ): readonly KZWEB2.EventMonitorLinkEvent[] {
    return findNew(EventMonitoringStore.getState().occurrences, told, since);
  }

  /** From when on a check has to tell, so that no known event stands for a new one: see `occurrences`. */
  static findClearStart(since: number, delay: number): number {
    return findClearStart(EventMonitoringStore.getState().occurrences, since, delay);
  }

  /** What is known of an event that was received. */
  static findOccurrence(event: KZWEB2.EventMonitorLinkEvent): Occurrence | undefined {
    return EventMonitoringStore.getState().occurrences.find((each) => each.event === event);
  }

  /** Whether nobody has seen an event yet, and others wait for the same part of the live page. They wait for the end of what is chosen. */
  static holdsUpOthers(event: KZWEB2.EventMonitorLinkEvent): boolean {
    const { occurrences, active } = EventMonitoringStore.getState();
    const part = getEventPart(event);
    const now = part && active[part];
    if (now?.kind === 'event' && now.isChosen) return false;
    const waiting = listWaiting(occurrences).map((each) => each.event);
    return waiting.includes(event) && waiting.some((each) => each !== event && getEventPart(each) === part);
  }

  /** Whether it is known that these events are before the user, and no others. */
  static hasNoted(shown: readonly KZWEB2.EventMonitorLinkEvent[]): boolean {
    const { occurrences } = EventMonitoringStore.getState();
    return withShown(occurrences, shown) === occurrences;
  }

  /** Whether the time of these events stands still, and of no others. */
  static hasHeld(held: HeldEvents): boolean {
    const state = EventMonitoringStore.getState();
    return withHeldEvents(state, held) === state.occurrences;
  }

  static isPlaying(): boolean {
    return EventMonitoringStore.getState().isPlaying;
  }

  /** Whether the live page shows something in place of the user's own view, or plays something in place of their sound. */
  static hasLivePage(): boolean {
    return PanelStore.isLiveAside() || PanelStore.getEventInput() !== undefined;
  }

  /** The received event that the user sees or hears in place of what is their own. */
  static getShownEvent(part: EventPart): KZWEB2.EventMonitorLinkEvent | undefined {
    const shown = EventMonitoringStore.getState().shown[part];
    return shown.kind === 'event' ? shown.event : undefined;
  }

  /** Whether events can be received now: web services answer, and some recorder has reported the active profile. */
  static isReceiving(): boolean {
    return (
      EventMonitoringStore.getState().isReceiving && EventMonitoringStore.getActiveProfile() !== undefined
    );
  }

  /** When the next event ends by itself, or counts as read, by `steadyNow`. */
  static getNextTurn(): { end: number; reading: number } {
    let end = Number.POSITIVE_INFINITY;
    let reading = Number.POSITIVE_INFINITY;
    for (const occurrence of EventMonitoringStore.getState().occurrences) {
      const { progress } = occurrence;
      if (!isOver(occurrence)) end = Math.min(end, getEndTime(occurrence));
      if (progress.kind === 'shown') reading = Math.min(reading, progress.since + GLANCE);
    }
    return { end, reading };
  }
}

const EventMonitoringStore = appFlux.createStore(EventMonitoringStoreModel, 'EventMonitoringStore');
export default EventMonitoringStore;

const getMerged = memoiseLast(mergeProfiles);
const getSources = memoiseLast(listSources);
const getLinks = memoiseLast(withCopies);

/** Whether some web service lists what triggers a link on a recorder. */
function hasSource(guid: string, serverKey: string): boolean {
  const serial = ServerStore.getServerByKey(serverKey)?.detailInfo?.serialNo ?? '';
  return EventMonitoringStore.getLinkSources(guid).some((source) => beginsOn(source, serial));
}

const getUnread = memoiseLast(listKept); // events come by the thousand

const readReporters = (document: StoredDocument): Reporters =>
  Object.fromEntries(
    documentsIn(document, 'reporters').map((entry) => [textIn(entry, 'serverKey'), textsIn(entry, 'links')]),
  );

const readUsers = (document: StoredDocument): State['users'] =>
  Object.fromEntries(
    documentsIn(document, 'users').map((entry) => [textIn(entry, 'serverKey'), numberIn(entry, 'mark') ?? 0]),
  );

function readReceived(document: StoredDocument): Pick<State, 'kept' | 'isListCut' | 'heardUntil' | 'gap'> {
  const heardUntil = dateIn(document, 'heardUntil');
  const from = dateIn(documentIn(document, 'gap'), 'from');
  const until = dateIn(documentIn(document, 'gap'), 'until');
  return {
    kept: readKept(document),
    isListCut: flagIn(document, 'isListCut'),
    heardUntil,
    gap: from && until && { from, until },
  };
}

function dateIn(document: StoredDocument, name: string): Date | undefined {
  const time = numberIn(document, name);
  return time === undefined ? undefined : new Date(time);
}

const sortProfiles = memoiseLast((profiles: readonly KZWEB2.EventMonitorProfile[], sort?: ListSortType) => {
  if (sort && sort !== ListSortTypes.normal) return sortItems([...profiles], ['name'], sort);
  const isView = ({ type }: KZWEB2.EventMonitorProfile) => type === KZWEB2.EventMonitorProfileTypes.View;
  return [...profiles.filter(isView), ...profiles.filter((profile) => !isView(profile))];
});

const getDefaultEvent = memoiseLast((profile?: KZWEB2.EventMonitorProfile) => {
  const link = profile?.events.find(
    ({ source }) => source?.type === KZWEB2.EventMonitorLinkSourceTypes.Default,
  );
  return link && new KZWEB2.EventMonitorLinkEvent(link);
});

const listEvents = memoiseLast((occurrences: readonly Occurrence[]): readonly ReceivedEvent[] =>
  occurrences
    .filter((occurrence) => occurrence.isListed && !isOver(occurrence))
    .map((occurrence) => ({
      event: occurrence.event,
      ...timesOf(occurrence),
      acknowledged: !isUnread(occurrence),
    })),
);
