import { steadyNow } from '@brinmoor/chain';
import * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { watchUse } from '../../actions/outdatedCalls';
import ServerActions from '../../actions/ServerActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { followStores } from '../../libs/followStores';
import { keepCalling } from '../../libs/keepCalling';
import { Logger } from '../../libs/Logger';
import { PageTypes } from '../../libs/PageTypes';
import { hasRealSource } from '../../libs/PushNotifyUtils';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import { getConnectedServers } from '../../stores/aggregators/Server';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { getLinkSideServer } from '../../stores/eventMonitoring/linkSides';
import PanelStore from '../../stores/PanelStore';
import { getServiceKey, isOwnedBy } from '../../types/StoreUtils';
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
  /** Whether the last check was refused. */
  isRefused: boolean;
  /** When the last answered check was sent, or the checks began: what has happened since is still to be told. */
  toldUntil: number;
  /** When an answer came last, or the checks began. */
  heardAt: number;
  taken: TakenEvents;
};

/** By service key. The application has everything checked once. */
const services = new Map<string, Checked>();

/**
 * Whether the live page shows an event, or the user has seen it there. That can be told only once a check has brought all that
 * had happened by a certain time: the same may have happened before.
 *
 * @param time by `steadyNow`, less than a minute ago
 */
export function isSeen(event: KZWEB2.EventMonitorLinkEvent, time: number): boolean {
  const service = event.eventLink?.service;
  const checked = service && services.get(getServiceKey(service));
  return Boolean(checked && checked.toldUntil > time && checked.taken.isSeen(event, time));
}

/** While a profile is active, asks each web service once a second which of its links have been triggered. */
export class EventChecks {
  /** Of the profile that was checked last, by their GUIDs: another one may have its name by now. */
  #links: ReadonlySet<string> = new Set();
  readonly #stops = [
    keepCalling(() => this.#check(), INTERVAL),
    // After a pause they begin anew, also where it has let no beat pass: what was meanwhile may be long over.
    appFlux.listenTo(ApplicationActions.setRunState, () => services.clear()),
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

    const askable = getConnectedServers().filter(isAskable);
    for (const [service, links] of groupByService(profile.events)) {
      const checked = this.#getChecked(service);
      noteOpened(checked.taken); // several may be opened before the next answer
      const asked = links.flatMap((link) => {
        const server = getLinkSideServer(link.source);
        return server && askable.includes(server) ? withSession(link, server) : [];
      });
      if (asked.length > 0 && !checked.isUnderWay) this.#ask(service, checked, profile.name, asked);
    }
    this.#report();
  }

  /** The checks of another profile begin anew. While no recorder reports it, it is still the same. */
  #followProfile(profile: KZWEB2.EventMonitorProfile | undefined): void {
    if (!profile && EventMonitoringStore.getActiveProfileName() !== undefined) return;
    const guids = profile?.events.map(({ guid }) => guid) ?? [];
    if (!guids.some((guid) => this.#links.has(guid))) services.clear();
    this.#links = new Set(guids);
  }

  #getChecked(service: KZWEB2.Service): Checked {
    const key = getServiceKey(service);
    const known = services.get(key);
    if (known) return known;
    const now = steadyNow();
    const taken = new TakenEvents();
    const checked = { isUnderWay: false, isRefused: false, toldUntil: now, heardAt: now, taken };
    services.set(key, checked);
    return checked;
  }

  #ask(
    service: KZWEB2.Service,
    checked: Checked,
    profileName: string,
    links: KZWEB2.EventMonitorLink[],
  ): void {
    const sentAt = steadyNow();
    const missed = Math.round((sentAt - checked.toldUntil) / 1000);
    const duration = Math.min(missed + 1, MEMORY / 1000);
    const isInUse = watchUse(service);
    checked.isUnderWay = true;

    const take = (status: KZWEB2.ResponseStatus, triggered: readonly KZWEB2.EventMonitorLinkEvent[] = []) => {
      checked.isUnderWay = false;
      if (services.get(getServiceKey(service)) !== checked || !isInUse()) return;
      const wasRefused = checked.isRefused;
      checked.isRefused = isRefusal(status);
      if (checked.isRefused && !wasRefused) checkSessions(service, links);
      if (!status.success) return;
      checked.toldUntil = sentAt;
      checked.heardAt = steadyNow();
      this.#report();
      noteOpened(checked.taken);
      this.#add(checked.taken.take(triggered, sentAt, duration * 1000));
    };
    const question = new KZWEB2.EventMonitorProfile(service, profileName);
    question.events = links;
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

  /** One that the user has switched off since isn't missed, unlike one that is only logged out. */
  #report(): void {
    const { reporters, isReceiving: wasReceiving } = EventMonitoringStore.getState();
    const now = steadyNow();
    const isMissed = ([key, { heardAt }]: [serviceKey: string, checked: Checked]) =>
      now - heardAt >= PATIENCE && reporters.some((reporter) => isOwnedBy(reporter, [key]));
    const isReceiving = ![...services].some(isMissed);
    if (isReceiving === wasReceiving) return;
    logger.info(isReceiving ? 'event checks are answered again' : 'event checks have no answer');
    EventMonitoringActions.setReceiving(isReceiving);
  }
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

/** A recorder that has restarted knows its session no longer, and then a check is refused for all that it names. */
function checkSessions(service: KZWEB2.Service, links: readonly KZWEB2.EventMonitorLink[]): void {
  const sessions = new Set(links.map(({ source }) => source?.server));
  for (const server of getConnectedServers()) {
    if (server.service === service && sessions.has(server.sessionId)) ServerActions.checkSession(server);
  }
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
