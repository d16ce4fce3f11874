import { steadyNow } from '@brinmoor/chain';
import { keepCalling } from '@brinmoor/chain/keepCalling';
import { clamp, uniq } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import { withoutSilent } from '../../../api-v2/server/withoutSilent';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { watchUse } from '../../actions/outdatedCalls';
import ServerActions from '../../actions/ServerActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { Logger } from '../../libs/Logger';
import { memoiseLast } from '../../libs/memoiseLast';
import { hasRealSource } from '../../libs/PushNotifyUtils';
import { toDate, toSteadyTime } from '../../libs/steadyTimes';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import { isListedSince } from '../../stores/aggregators/lookUp';
import { getConnectedServers } from '../../stores/aggregators/Server';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { beginsOn, indexLinks } from '../../stores/eventMonitoring/copiedLinks';
import {
  getLinkSideKey,
  getLinkSideSerial,
  getLinkSideServer,
  noteCopy,
} from '../../stores/eventMonitoring/linkSides';
import { MEMORY } from '../../stores/eventMonitoring/occurrences';
import ServerStore from '../../stores/ServerStore';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import { checkSessions } from '../checkSessions';
import { isAskable } from '../isAskable';

const logger = Logger.getLogger('EventChecks');

const INTERVAL = UxConstants.interval.fast;

/** Milliseconds after which a check is given up where answers come quickly. Elsewhere it has twice as long as the last one has taken. */
const CHECK_TIMEOUT = 5000;

/** Milliseconds after which each recorder of a check is asked by itself: one that hangs holds up the alarms of its neighbours. */
const LATE = 2000;

/** Milliseconds without an answer after which the user is told that no events come. */
const PATIENCE = 15_000;

/** The links that begin on a recorder. */
type Origin = {
  /** The recorder as each web service lists it that knows the links. Any of these can tell of them. */
  servers: readonly KZWEB2.Server[];
  links: readonly KZWEB2.EventMonitorLink[];
};

/** Who is to tell of some links. */
type Watch = { server: KZWEB2.Server; links: readonly KZWEB2.EventMonitorLink[] };

/** What a check asks for, which is the very same until the links, the recorders or their sessions change. */
type Question = {
  service: KZWEB2.Service;
  /** Its links and sessions, by which it is known. */
  subject: readonly unknown[];
  profile: KZWEB2.EventMonitorProfile;
  guids: ReadonlySet<string>;
  /** Those GUIDs that several of its recorders have. */
  copied: ReadonlySet<string>;
  watches: readonly Watch[];
};

/** The checks of one web service, or of a recorder that is asked by itself. */
type Checked = {
  question?: Question;
  /** When the one was sent that is under way, by `steadyNow`. */
  sentAt?: number;
  /** Milliseconds after which the next one is given up. */
  timeout: number;
  /** Whether they take long, and each recorder was asked for the reason. */
  isLate: boolean;
  /** What has come of the last one. */
  outcome: 'answered' | 'refused' | 'lost';
};

/** What a recorder has told. All times are by `steadyNow`. */
type Told = {
  /** What has happened since then is still to be told. */
  until: number;
  /** When it has answered last, or else until when nothing can have been missed there. */
  heardAt: number;
};

/** By the key of the web service or the recorder. The application has everything checked once. */
const checks = new Map<string, Checked>();

/** By the keys of the recorders that are to tell of events. */
const told = new Map<string, Told>();

/** When each recorder has last confirmed its session, by its key. One that has ended may get an empty answer. */
const confirmedAt = new Map<string, number>();

/** Links that were triggered before any list had them, by GUID, with the time until which all had been told before. */
const unlisted = new Map<string, number>();

/** Since when the events of the active profile are wanted. */
let beganAt = steadyNow();

/** Since when answers can come, by `steadyNow`. */
let isAskingSince = beganAt;

/** Until when no event of the active profile can have been missed: up to now, if it has only just become active. */
function getHeardUntil(): number {
  const { heardUntil } = EventMonitoringStore.getState();
  return heardUntil ? toSteadyTime(heardUntil) : steadyNow();
}

/** Where an earlier run had the same profile, it is as if that had only paused. */
function beginAnew(): void {
  beganAt = getHeardUntil();
  for (const known of [told, confirmedAt, unlisted]) known.clear();
  goOn();
}

/** What is under way when a pause begins may never be answered. What happens meanwhile is still to be told. */
function goOn(): void {
  checks.clear();
  isAskingSince = steadyNow();
}

/** Whether the recorder on which a link begins has told of all events that had happened by a certain time, by `steadyNow`. */
export const isToldBy = ({ guid, source }: KZWEB2.EventMonitorLink, time: number): boolean =>
  EventMonitoringStore.getLinkSources(guid)
    .filter((each) => beginsOn(each, getLinkSideSerial(source)))
    .some((each) => (told.get(getLinkSideKey(each) ?? '')?.until ?? 0) > time);

/** While a profile is active, asks each web service once a second which of its links have been triggered. */
export class EventChecks {
  #profile: KZWEB2.EventMonitorProfile | undefined;
  /** Of the profile that was checked last, by their GUIDs, whoever lists them now: another one may have its name by now. */
  #links: ReadonlySet<string> = new Set();
  readonly #stops = [
    keepCalling(() => this.#check(), INTERVAL),
    appFlux.listenTo(ApplicationActions.setRunState, goOn), // a pause may let no beat pass
    ...[ServerActions.performKeepAliveSuccess, ServerActions.checkSessionSuccess].map((action) =>
      appFlux.listenTo(action, confirmSession),
    ),
    appFlux.listenTo(ServerActions.performLoginSuccess, ({ server }) => lookBackFrom(server)),
  ];

  constructor() {
    this.#check();
  }

  stop(): void {
    for (const stop of this.#stops) stop();
  }

  /** A service whose last check is still under way leaves this beat out. */
  #check(): void {
    const profile = EventMonitoringStore.getActiveProfile();
    this.#followProfile(profile);
    if (!profile || ApplicationStore.isAppPaused()) return;

    const askable = getConnectedServers().filter(isAskable);
    const watches = chooseWatches(
      listOrigins(EventMonitoringStore.getActiveLinks(), ServerStore.getState().servers),
      askable,
    );
    followSources(watches);
    for (const service of uniq(watches.map(({ server }) => server.service))) {
      const own = watches.filter(({ server }) => server.service === service);
      const servers = uniq(own.map(({ server }) => server));
      const checked = getChecked(getServiceKey(service));
      if (checked.sentAt !== undefined) {
        if (steadyNow() - checked.sentAt >= LATE && !checked.isLate) {
          checked.isLate = true;
          checkSessions(servers);
        }
        continue;
      }
      const asked = withoutSilent(servers.filter((server) => askable.includes(server)));
      if (asked.length === 0) continue;
      const named = own.filter(({ server }) => asked.includes(server));
      this.#ask(checked, getQuestion(checked, service, profile.name, named), asked);
    }
    this.#report();
  }

  /** The checks of another profile begin anew. While no recorder reports it, it is still the same. */
  #followProfile(profile: KZWEB2.EventMonitorProfile | undefined): void {
    if (!profile && EventMonitoringStore.getActiveProfileName() !== undefined) return;
    if (profile && profile === this.#profile) return;
    this.#profile = profile;
    const { guids = [] } = EventMonitoringStore.getState().activeProfile ?? {};
    if (!guids.some((guid) => this.#links.has(guid))) beginAnew();
    this.#links = new Set(guids);
  }

  /** Asks some recorders of a web service, which reach back as far as any of them has something to tell. */
  #ask(checked: Checked, question: Question, servers: readonly KZWEB2.Server[]): void {
    const { service, profile, guids, copied } = question;
    const sessions = new Map(servers.map((server) => [server, server.sessionId]));
    const sentAt = steadyNow();
    const toldUntil = Math.min(
      ...servers.map((server) => told.get(getServerKey(server))?.until ?? sentAt),
      ...[...unlisted].map(([guid, since]) => (guids.has(guid) ? since : sentAt)),
    );
    const heardAt = Math.min(...servers.map((server) => told.get(getServerKey(server))?.heardAt ?? sentAt));
    // Each check tells of the time before it arrives, and the last one may have been quicker on its way.
    const { timeout } = checked;
    const needed = toldUntil - timeout;
    // What has happened in the last seconds is told again by the next check, and whatever is older only now.
    const isLastChance = sentAt - toldUntil > CHECK_TIMEOUT;
    const start = isLastChance ? EventMonitoringStore.findClearStart(needed, timeout) : needed;
    const missed = Math.min(sentAt - start, sentAt - beganAt + 1000, MEMORY);
    const duration = Math.round(missed / 1000);
    const since = sentAt - duration * 1000;
    const isInUse = watchUse(service);
    checked.sentAt = sentAt;

    const take = (
      status: KZWEB2.ResponseStatus,
      triggered: readonly KZWEB2.EventMonitorLinkEvent[] = [],
      unknown: readonly string[] = [],
    ) => {
      checked.sentAt = undefined;
      checked.timeout = clamp(2 * (steadyNow() - sentAt), CHECK_TIMEOUT, PATIENCE);
      if (![...checks.values()].includes(checked) || !isInUse()) return;
      const { outcome } = checked;
      checked.outcome = status.success ? 'answered' : isRefusal(status) ? 'refused' : 'lost';
      if (!status.success) {
        if (checked.outcome !== outcome) checkSessions(servers);
        return;
      }
      if (steadyNow() - sentAt < LATE) checked.isLate = false;
      const isUnclear = triggered.some(({ eventLink }) => copied.has(eventLink?.guid ?? ''));
      if (isUnclear && servers.length > 1) return this.#askEach(question, servers);
      if (heardAt < since) EventMonitoringActions.noteGap({ from: toDate(heardAt), until: toDate(since) });
      for (const [server, session] of sessions) noteTold(server, session, sentAt);
      EventMonitoringActions.noteHeard(
        toDate(Math.min(...Array.from(told.values(), (each) => each.heardAt))),
      );
      for (const guid of unlisted.keys()) if (guids.has(guid)) unlisted.delete(guid);
      for (const guid of unknown) if (!unlisted.has(guid)) lookForLink(guid, servers, toldUntil);
      this.#report();
      this.#add(triggered, since, Math.max(since, toldUntil));
    };
    profile.checkEventLinks((...answer) => runLater(() => take(...answer)), duration, timeout);
  }

  /** An answer names a link by its GUID alone. Where several recorders have that, each is asked by itself. */
  #askEach({ profile, watches }: Question, servers: readonly KZWEB2.Server[]): void {
    for (const server of servers) {
      const checked = getChecked(getServerKey(server));
      if (checked.sentAt !== undefined) continue;
      const own = watches.filter((watch) => watch.server === server);
      this.#ask(checked, getQuestion(checked, server.service, profile.name, own), [server]);
    }
  }

  /**
   * The links that were asked for are copies.
   *
   * @param since from when on the answer tells, by `steadyNow`
   * @param after when the events can have happened first, by `steadyNow`
   */
  #add(triggered: readonly KZWEB2.EventMonitorLinkEvent[], since: number, after: number): void {
    if (triggered.length === 0) return;
    const findLink = indexLinks(EventMonitoringStore.getActiveLinks());
    const listed = triggered.flatMap(({ eventLink, sourceId, extraId }) => {
      const link = findLink(eventLink?.guid ?? '', getLinkSideSerial(eventLink?.source));
      return link ? new KZWEB2.EventMonitorLinkEvent(link, sourceId, extraId) : [];
    });
    const events = EventMonitoringStore.findNewEvents(listed, since);
    if (events.length === 0) return;
    EventMonitoringActions.addReceivedEvents({ events, from: toDate(after), time: new Date() });
  }

  #report(): void {
    const { isReceiving: wasReceiving } = EventMonitoringStore.getState();
    const now = steadyNow();
    const isReceiving = [...told.values()].every(
      ({ heardAt }) => now - Math.max(heardAt, isAskingSince) < PATIENCE,
    );
    if (isReceiving === wasReceiving) return;
    logger.info(isReceiving ? 'event checks are answered again' : 'event checks have no answer');
    EventMonitoringActions.setReceiving(isReceiving);
  }
}

/**
 * Only those are to tell of events on which a link of the profile begins. One that the user has switched off isn't missed, unlike one
 * that is only logged out.
 */
function followSources(watches: readonly Watch[]): void {
  const { reporters } = EventMonitoringStore.getState();
  const awaited = new Set([
    ...watches.map(({ server }) => getServerKey(server)).filter((key) => key in reporters),
    ...EventMonitoringStore.getMissingReporters(),
  ]);
  for (const key of told.keys()) if (!awaited.has(key)) told.delete(key);
  if (told.size === 0) isAskingSince = steadyNow();
  const heardAt = getHeardUntil(); // one may take over from another that was out of reach
  for (const key of awaited) if (!told.has(key)) told.set(key, { until: beganAt, heardAt });
}

function confirmSession(answer: KZWEB2.Server | { server: KZWEB2.Server }): void {
  const server = answer instanceof KZWEB2.Server ? answer : answer.server;
  confirmedAt.set(getServerKey(server), steadyNow());
}

/** An answer to a session that has ended since may have been empty for that: then the same is still to be told. */
function noteTold(server: KZWEB2.Server, session: string, sentAt: number): void {
  const key = getServerKey(server);
  const before = told.get(key)?.until ?? beganAt;
  told.set(key, { until: server.sessionId === session ? sentAt : before, heardAt: steadyNow() });
}

/** The last answers may have been for a session that had ended: what has happened since it held for certain is asked for again. */
function lookBackFrom(server: KZWEB2.Server): void {
  const key = getServerKey(server);
  const known = told.get(key);
  if (known) told.set(key, { ...known, until: Math.min(known.until, confirmedAt.get(key) ?? 0) });
  confirmSession(server);
}

/** Somebody has made a link since its profile was listed. What has triggered it is asked for again once the profile is listed anew. */
function lookForLink(guid: string, servers: readonly KZWEB2.Server[], toldUntil: number): void {
  unlisted.set(guid, toldUntil);
  isListedSince({ call: EventMonitoringActions.fetchProfiles, since: steadyNow(), servers }); // or else they are asked
}

function getChecked(key: string): Checked {
  const checked = checks.get(key) ?? { timeout: CHECK_TIMEOUT, isLate: false, outcome: 'answered' };
  checks.set(key, checked);
  return checked;
}

/** The links that something can trigger, by where they begin. There may be thousands, so this is worked out once. */
const listOrigins = memoiseLast(
  (links: readonly KZWEB2.EventMonitorLink[], _listed: readonly KZWEB2.Server[]): readonly Origin[] => {
    const origins = new Map<string, { servers: KZWEB2.Server[]; links: KZWEB2.EventMonitorLink[] }>();
    for (const link of links.filter(hasRealSource)) {
      const serial = getLinkSideSerial(link.source);
      const servers = EventMonitoringStore.getLinkSources(link.guid)
        .filter((source) => beginsOn(source, serial))
        .flatMap((source) => getLinkSideServer(source) ?? []);
      const key = servers.map((server) => getServerKey(server)).join();
      const known = origins.get(key);
      if (known) known.links.push(link);
      else origins.set(key, { servers, links: [link] });
    }
    return [...origins.values()];
  },
);

/**
 * Has each link watched by one web service alone, or else its events would be told twice: the first one through which its recorder
 * answers.
 */
const chooseWatches = (origins: readonly Origin[], askable: readonly KZWEB2.Server[]): readonly Watch[] =>
  origins.flatMap(({ servers, links }) => {
    const [server = servers[0]] = withoutSilent(servers.filter((each) => askable.includes(each)));
    return server ? { server, links } : [];
  });

function getQuestion(
  checked: Checked,
  service: KZWEB2.Service,
  name: string,
  watches: readonly Watch[],
): Question {
  const subject = watches.flatMap(({ server, links }) => [links, server.sessionId]);
  const { question } = checked;
  const isKnown = (part: unknown, index: number) => part === question?.subject[index];
  if (question?.subject.length === subject.length && subject.every(isKnown)) return question;
  const profile = new KZWEB2.EventMonitorProfile(service, name);
  profile.events = watches.flatMap(({ server, links }) => links.map((link) => withSession(link, server)));
  const guids = new Set<string>();
  const copied = new Set<string>();
  for (const { guid } of profile.events) (guids.has(guid) ? copied : guids).add(guid);
  checked.question = { service, subject, profile, guids, copied, watches };
  return checked.question;
}

/** The link as a check names it: only the recorder of its source counts, in its present session. */
function withSession({ guid, source }: KZWEB2.EventMonitorLink, { sessionId }: KZWEB2.Server) {
  const { id, type } = source ?? {};
  const copy = new KZWEB2.EventMonitorLinkSource(sessionId, id, type);
  noteCopy(copy, source);
  return new KZWEB2.EventMonitorLink(null, null, guid, copy);
}
