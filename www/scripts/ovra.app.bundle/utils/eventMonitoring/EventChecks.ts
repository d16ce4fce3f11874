import { steadyNow } from '@brinmoor/chain';
import { keepCalling } from '@brinmoor/chain/keepCalling';
import { uniq } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import { withoutSilent } from '../../../api-v2/server/withoutSilent';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { watchUse } from '../../actions/outdatedCalls';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { followStores } from '../../libs/followStores';
import { Logger } from '../../libs/Logger';
import { PageTypes } from '../../libs/PageTypes';
import { hasRealSource } from '../../libs/PushNotifyUtils';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import { getConnectedServers } from '../../stores/aggregators/Server';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { getLinkSideKey, getLinkSideServer } from '../../stores/eventMonitoring/linkSides';
import PanelStore from '../../stores/PanelStore';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import { checkSessions } from '../checkSessions';
import { isAskable } from '../isAskable';
import { MEMORY, TakenEvents } from './TakenEvents';

const logger = Logger.getLogger('EventChecks');

const INTERVAL = UxConstants.interval.fast;

/** Milliseconds after which a check is given up. */
const CHECK_TIMEOUT = 5000;

/** Milliseconds without an answer after which the user is told that no events come. */
const PATIENCE = 15_000;

/** The checks of one web service. */
type Checked = {
  isUnderWay: boolean;
  /** What has come of the last one. */
  outcome: 'answered' | 'refused' | 'lost';
  taken: TakenEvents;
};

/** By service key. The application has everything checked once. */
const services = new Map<string, Checked>();

/**
 * Of each recorder that is to tell of events, by its key: when the last check was sent that it has answered, or when the checks
 * began. What has happened there since is still to be told.
 */
const toldUntil = new Map<string, number>();

function beginAnew(): void {
  services.clear();
  toldUntil.clear();
}

/**
 * Whether the live page shows an event, or the user has seen it there. That can be told only once a check has brought all that
 * had happened by a certain time: the same may have happened before.
 *
 * @param time by `steadyNow`, less than a minute ago
 */
export function isSeen(event: KZWEB2.EventMonitorLinkEvent, time: number): boolean {
  const { service, source } = event.eventLink ?? {};
  const checked = service && services.get(getServiceKey(service));
  const isTold = source && (toldUntil.get(getLinkSideKey(source) ?? '') ?? 0) > time;
  return Boolean(isTold && checked?.taken.isSeen(event, time));
}

/** While a profile is active, asks each web service once a second which of its links have been triggered. */
export class EventChecks {
  /** Of the profile that was checked last, by their GUIDs: another one may have its name by now. */
  #links: ReadonlySet<string> = new Set();
  readonly #stops = [
    keepCalling(() => this.#check(), INTERVAL),
    // After a pause they begin anew, also where it has let no beat pass: what was meanwhile may be long over.
    appFlux.listenTo(ApplicationActions.setRunState, beginAnew),
    followStores(() => {
      const shown = listShown();
      for (const { taken } of services.values()) taken.noteShown(shown);
    }),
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

    followSources(profile);
    const askable = getConnectedServers().filter(isAskable);
    for (const [service, links] of groupByService(profile.events)) {
      const servers = uniq(links.flatMap(({ source }) => getLinkSideServer(source) ?? []));
      const checked = getChecked(service);
      noteOpened(checked.taken); // several may be opened before the next answer
      if (checked.isUnderWay) continue;
      const asked = withoutSilent(servers.filter((server) => askable.includes(server)));
      const question = new KZWEB2.EventMonitorProfile(service, profile.name);
      question.events = links.flatMap((link) => {
        const server = getLinkSideServer(link.source);
        return server && asked.includes(server) ? withSession(link, server) : [];
      });
      if (asked.length > 0) this.#ask(service, checked, question, asked);
    }
    this.#report();
  }

  /** The checks of another profile begin anew. While no recorder reports it, it is still the same. */
  #followProfile(profile: KZWEB2.EventMonitorProfile | undefined): void {
    if (!profile && EventMonitoringStore.getActiveProfileName() !== undefined) return;
    const guids = profile?.events.map(({ guid }) => guid) ?? [];
    if (!guids.some((guid) => this.#links.has(guid))) beginAnew();
    this.#links = new Set(guids);
  }

  /** Asks some recorders of a web service, which reach back as far as any of them has something to tell. */
  #ask(
    service: KZWEB2.Service,
    checked: Checked,
    question: KZWEB2.EventMonitorProfile,
    servers: readonly KZWEB2.Server[],
  ): void {
    const keys = servers.map((server) => getServerKey(server));
    const sentAt = steadyNow();
    const missed = Math.max(...keys.map((key) => sentAt - (toldUntil.get(key) ?? sentAt)));
    const duration = Math.min(Math.round(missed / 1000) + 1, MEMORY / 1000);
    const isInUse = watchUse(service);
    checked.isUnderWay = true;

    const take = (status: KZWEB2.ResponseStatus, triggered: readonly KZWEB2.EventMonitorLinkEvent[] = []) => {
      checked.isUnderWay = false;
      if (services.get(getServiceKey(service)) !== checked || !isInUse()) return;
      const { outcome } = checked;
      checked.outcome = status.success ? 'answered' : isRefusal(status) ? 'refused' : 'lost';
      if (!status.success) {
        if (checked.outcome !== outcome) checkSessions(servers);
        return;
      }
      for (const key of keys) toldUntil.set(key, sentAt);
      this.#report();
      noteOpened(checked.taken);
      this.#add(checked.taken.take(triggered, sentAt, duration * 1000));
    };
    question.checkEventLinks((...answer) => runLater(() => take(...answer)), duration, CHECK_TIMEOUT);
  }

  /** The links that were asked for are copies. */
  #add(triggered: readonly KZWEB2.EventMonitorLinkEvent[]): void {
    const profile = EventMonitoringStore.getActiveProfile();
    if (triggered.length === 0 || !profile) return;
    const links = new Map(profile.events.map((link) => [link.guid, link]));
    const events = triggered.flatMap(({ eventLink, sourceId, extraId }) => {
      const link = links.get(eventLink?.guid ?? '');
      return link ? new KZWEB2.EventMonitorLinkEvent(link, sourceId, extraId) : [];
    });
    EventMonitoringActions.addReceivedEvents({ events, time: new Date() });
  }

  #report(): void {
    const { isReceiving: wasReceiving } = EventMonitoringStore.getState();
    const now = steadyNow();
    const isReceiving = [...toldUntil.values()].every((time) => now - time < PATIENCE);
    if (isReceiving === wasReceiving) return;
    logger.info(isReceiving ? 'event checks are answered again' : 'event checks have no answer');
    EventMonitoringActions.setReceiving(isReceiving);
  }
}

/**
 * Only those are to tell of events on which a link of the profile begins. One that the user has switched off isn't missed, unlike one
 * that is only logged out.
 */
function followSources({ events }: KZWEB2.EventMonitorProfile): void {
  const { reporters } = EventMonitoringStore.getState();
  const sources = new Set(events.filter(hasRealSource).map(({ source }) => source && getLinkSideKey(source)));
  for (const key of toldUntil.keys())
    if (!sources.has(key) || !reporters.includes(key)) toldUntil.delete(key);
  for (const key of reporters) if (sources.has(key) && !toldUntil.has(key)) toldUntil.set(key, steadyNow());
}

function getChecked(service: KZWEB2.Service): Checked {
  const key = getServiceKey(service);
  const checked = services.get(key) ?? { isUnderWay: false, outcome: 'answered', taken: new TakenEvents() };
  services.set(key, checked);
  return checked;
}

/** The links that something can trigger, by the web service that watches it. */
function groupByService(
  links: readonly KZWEB2.EventMonitorLink[],
): Map<KZWEB2.Service, KZWEB2.EventMonitorLink[]> {
  const byService = new Map<KZWEB2.Service, KZWEB2.EventMonitorLink[]>();
  for (const link of links) {
    if (!link.service || !hasRealSource(link)) continue;
    byService.set(link.service, [...(byService.get(link.service) ?? []), link]);
  }
  return byService;
}

/** The link as a check names it: only the recorder of its source counts, in its present session. */
function withSession({ guid, source }: KZWEB2.EventMonitorLink, { sessionId }: KZWEB2.Server) {
  const { id, type } = source ?? {};
  return new KZWEB2.EventMonitorLink(
    null,
    null,
    guid,
    new KZWEB2.EventMonitorLinkSource(sessionId, id, type),
  );
}

/** A notification may be quicker than the check that brings the same event. */
function noteOpened(taken: TakenEvents): void {
  const { opened } = EventMonitoringStore.getState();
  if (opened) taken.noteOpened(opened.event, opened.at);
}

/** The events that are before the user: behind another page, nobody sees them. */
function listShown(): KZWEB2.EventMonitorLinkEvent[] {
  if (ApplicationStore.getCurrentPageInfo().pageId !== PageTypes.live) return [];
  const heard = PanelStore.getEventInput() && EventMonitoringStore.getShownEvent('sound');
  return [EventMonitoringStore.getShownEvent('picture'), heard].flatMap((event) => event ?? []);
}
