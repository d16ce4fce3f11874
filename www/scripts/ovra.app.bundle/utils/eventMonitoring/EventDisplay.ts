import { steadyNow } from '@brinmoor/chain';
import { untilReleased } from '@brinmoor/presses';
import * as KZWEB2 from '../../../api-v2';
import { groupBy } from '../../../api-v2/util/groupBy';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import { appFlux } from '../../libs/appFlux';
import { playSystemSound } from '../../libs/audio/SystemSound';
import { followStores } from '../../libs/followStores';
import { LONGEST_TIMER } from '../../libs/longestTimer';
import { PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { type EventTarget, findTarget, lookForTarget } from '../../stores/aggregators/eventLinks';
import { findTalkPartner } from '../../stores/aggregators/findTalkPartner';
import { isLiveWatched } from '../../stores/aggregators/isLiveWatched';
import { REFUSALS } from '../../stores/aggregators/may';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { isKept, isUnread, MEMORY } from '../../stores/eventMonitoring/occurrences';
import HostDeviceStore from '../../stores/HostDeviceStore';
import PanelStore from '../../stores/PanelStore';
import StartupStore from '../../stores/StartupStore';
import TourStore from '../../stores/TourStore';
import type { EventPart, HeldEvents, Occurrence } from '../../types/Occurrence';
import { clearTheWay } from '../clearTheWay';
import { restoreOwnSound, restoreOwnView } from '../restoreOwnView';
import { describeTarget, mayShow, type Shown } from './eventContent';
import { hasPicture, isEndAwaited, isHidden, isShownOver, listShown } from './shownEvents';

const { live } = PanelGroupTypes;

/** Milliseconds between two changes of the live page: with more, nobody could tell what has happened. */
const SHORTEST_STAY = 500;

/** Milliseconds for which others wait while a recorder has yet to tell what an event is to show. */
const PATIENCE = 5000;

/** Why nothing is shown of an event. */
const NOWHERE = KZ.N_('What an event was to show does not exist.');
const OUT_OF_REACH = KZ.N_('What an event was to show is out of reach.');

/**
 * Keeps the live page at what the active profile wants to show, and gives the user's own view back when that is nothing. The
 * same goes for what is heard, which never changes the picture. It compares what is wanted and what is there after every
 * change, so it doesn't matter what has led there. While nobody sees the live page, it stays as it is.
 */
export class EventDisplay {
  #shown: Shown | undefined;
  #shownSince = Number.NEGATIVE_INFINITY;
  #changedAt = Number.NEGATIVE_INFINITY;
  /** The next look, for the end of an event or after a change that came too soon. */
  #timer: number | undefined;
  /** When that is, by `steadyNow`. */
  #nextLook = Number.POSITIVE_INFINITY;
  /** What the user has had enough of. */
  #taken = new Set<EventPart>();
  /** Whether recorders have listed something since the last look for which events may call. */
  #hasNewLists = false;
  /** The links, by GUID, of which the user knows that they lead nowhere. */
  #told = new Set<string>();
  #profileName: string | undefined;
  /** Since when what an event shows has been looked for. */
  #neededSince = new WeakMap<KZWEB2.EventMonitorLinkEvent, number>();
  /** Whether the view that an event shows has a sound of its own. */
  #hasOwnSound = false;
  /** There while a finger holds up a change. */
  #released: Promise<void> | undefined;
  readonly #life = new AbortController();

  readonly #unsubscribes = [
    ...listenToUser((part) => {
      this.#taken.add(part);
      this.#lookAgain(0);
    }),
    appFlux.listenTo(EventMonitoringActions.addReceivedEvents, ({ events }) => playSounds(events)),
    ...[EventMonitoringActions.openEvent, EventMonitoringActions.setActiveProfileEvent].map((action) =>
      appFlux.listenTo(action, () => {
        // Whoever has chosen an event themselves waits for an answer.
        this.#told = new Set();
        this.#neededSince = new WeakMap();
      }),
    ),
    ...LISTED.map((action) =>
      appFlux.listenTo(action, () => {
        this.#hasNewLists = true;
        this.#lookAgain(0);
      }),
    ),
    followStores(() => this.#follow()),
  ];

  constructor() {
    const { signal } = this.#life;
    document.addEventListener('visibilitychange', () => this.#follow(), { signal });
  }

  stop(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    this.#life.abort();
    clearTimeout(this.#timer);
  }

  #follow(): void {
    clearTimeout(this.#timer);
    this.#nextLook = Number.POSITIVE_INFINITY;
    // Nothing is shown before the user's own view is there, nor behind a pause: what ends meanwhile waits in the list of events.
    if (!StartupStore.isComplete() || ApplicationStore.isAppPaused()) {
      noteShown([]);
      hold('none');
      return;
    }
    if (this.#taken.has('picture')) restoreOwnView();
    if (this.#taken.has('sound')) restoreOwnSound();
    this.#taken.clear();
    if (this.#hasNewLists) reconsider();
    this.#hasNewLists = false;
    readAimless();
    const partner = this.#findPartner();
    const isBehindSent = isBehindSentView();
    hold(isBehindSent ? 'all' : partner ? 'sounds' : isOnPage(PageTypes.live) ? 'left' : 'none');
    const { end, reading } = EventMonitoringStore.getNextTurn();
    if (end <= steadyNow()) {
      EventMonitoringActions.endOldEvents();
      return; // that leads back here
    }
    this.#lookAgain(Math.min(end, reading) - steadyNow());

    const name = EventMonitoringStore.getActiveProfileName();
    if (name !== this.#profileName) this.#told = new Set();
    this.#profileName = name;
    const isWatched = isLiveWatched();
    if (isWatched && (name === undefined || EventMonitoringStore.isPlaying())) this.#compare(partner);
    if (isBehindSent) this.#lookAhead();
    noteShown(isWatched ? listShown() : []);
  }

  /** What can show nothing is passed over before the live page is there, so that only the others lead to it. */
  #lookAhead(): void {
    for (const part of ['picture', 'sound'] as const) {
      const event = EventMonitoringStore.getActiveEvent(part);
      const occurrence = event && EventMonitoringStore.findOccurrence(event);
      if (occurrence && isUnread(occurrence)) this.#findTarget(event, part);
    }
  }

  /** @param partner with whom the user talks */
  #compare(partner: KZWEB2.AudioDevice | undefined): void {
    const showPicture = this.#comparePicture();
    const playSound = partner ? undefined : this.#compareSound();
    if (!showPicture && !playSound) return;
    this.#change(() => {
      showPicture?.();
      playSound?.();
      // The view of an event may bring another sound, or take away the one that the user answers.
      if (partner && PanelStore.getAudioOutput(live) !== partner)
        EventMonitoringActions.hearEvent({ device: partner });
    });
  }

  /** With whom the user talks: neither the end of an event nor the next one changes that. Who ends the profile has had enough. */
  #findPartner(): KZWEB2.AudioDevice | undefined {
    const partner = findTalkPartner(live);
    if (!partner || !EventMonitoringStore.getActiveProfileName()) return undefined;
    this.#lookAgain(HostDeviceStore.getConversationEnd(partner) - steadyNow());
    return partner;
  }

  /** Gives what is to be done for the user to see what is wanted; nothing when they do. */
  #comparePicture(): (() => void) | undefined {
    this.#hasOwnSound = false;
    if (isEndAwaited()) return undefined;
    const event = EventMonitoringStore.getActiveEvent('picture');
    const target = event && this.#findTarget(event, 'picture');
    if (!target) return PanelStore.isLiveAside() ? () => this.#restore() : undefined;
    if (target === 'none') return undefined;
    if (target === 'awaited' || target.kind === 'audio') {
      this.#shown = undefined; // its recorder has logged out, and may bring it back
      return isShownOver() ? () => this.#restore() : undefined;
    }
    const before = PanelStore.isLiveAside() ? this.#shown : undefined;
    const { content, shown } = describeTarget(target, event, before?.target);
    this.#hasOwnSound = Boolean(content.audioInput);
    // A new event begins the tour anew that the user has ended at an earlier one.
    const isEnded =
      content.tourId !== undefined &&
      content.tourId !== TourStore.getActiveTourId(live) &&
      !isNoted(event, 'picture');
    const isThere =
      !isEnded && before?.target === shown.target && shown.parts.every((part) => before.parts.includes(part));
    if (!isThere) {
      return () => {
        EventMonitoringActions.setRestoreAction();
        clearTheWay(live);
        this.#shown = shown;
        this.#shownSince = steadyNow();
        EventMonitoringActions.showEvent({ event, ...content });
      };
    }
    this.#shown = shown;
    const isNew = !isNoted(event, 'picture');
    // Whoever looks closely at another camera there finds the event in the list afterwards, if there is one.
    if (isNew && isHidden(event) && !EventMonitoringStore.findOccurrence(event)?.isListed) {
      return () => {
        clearTheWay(live);
        EventMonitoringActions.showEvent({ event });
      };
    }
    // The same picture for another reason: only the frame around it may change.
    if (isNew) EventMonitoringActions.showEvent({ event });
    else if (!hasPicture() && EventMonitoringStore.holdsUpOthers(event)) this.#giveWay(event);
    return undefined;
  }

  /** An event whose picture doesn't come lets others have their turn, and stays unread. */
  #giveWay(event: KZWEB2.EventMonitorLinkEvent): void {
    const rest = this.#shownSince + PATIENCE - steadyNow();
    if (rest > 0) this.#lookAgain(rest);
    else this.#passOver(event, 'picture', OUT_OF_REACH);
  }

  /** The same for what they hear: the microphone of an event, unless a newer view has a sound of its own. */
  #compareSound(): (() => void) | undefined {
    const event = EventMonitoringStore.getActiveEvent('sound');
    const target = event && this.#findTarget(event, 'sound');
    if (target === 'none') return undefined;
    const isWanted =
      HostDeviceStore.getAudioPlaybackSupported() &&
      (!this.#hasOwnSound || EventMonitoringStore.isSoundNewest());
    const device = isWanted && target !== 'awaited' && target?.kind === 'audio' ? target.device : undefined;
    if (device !== PanelStore.getEventInput())
      return () => EventMonitoringActions.hearEvent({ event, device });
    if (!isNoted(event, 'sound')) EventMonitoringActions.hearEvent({ event, device });
    return undefined;
  }

  /**
   * What an event shows. Others have their turn where that is nothing (`none`), or a recorder is silent that may have it. Nobody waits
   * behind the default link, so it is shown whenever it can be.
   */
  #findTarget(
    event: KZWEB2.EventMonitorLinkEvent,
    part: EventPart,
  ): EventTarget | 'awaited' | 'none' | undefined {
    const since = this.#neededSince.get(event) ?? steadyNow();
    const answer = lookForTarget(event, since);
    if (answer.kind === 'this') {
      this.#neededSince.delete(event); // it may be out of reach later, and is looked for anew
      if (mayShow(answer.item)) return answer.item;
      return this.#passOver(event, part, REFUSALS.watch);
    }
    this.#neededSince.set(event, since);
    if (part === 'picture' && isStillSeen(event)) return 'awaited';
    const rest = isDefaultActive(part) ? Number.POSITIVE_INFINITY : since + PATIENCE - steadyNow();
    if (answer.kind === 'awaited' && rest > 0) {
      this.#lookAgain(rest);
      return 'awaited';
    }
    return this.#passOver(event, part, answer.kind === 'awaited' ? OUT_OF_REACH : NOWHERE);
  }

  /** The event whose camera has gone is over. One that calls for nothing that can be shown doesn't begin. */
  #passOver(event: KZWEB2.EventMonitorLinkEvent, part: EventPart, reason: string): 'none' | undefined {
    if (reason !== OUT_OF_REACH && EventMonitoringStore.getShownEvent(part) === event) {
      EventMonitoringActions.deleteReceivedEvent(event);
      return 'none';
    }
    const guid = event.eventLink?.guid ?? '';
    if (!this.#told.has(guid)) {
      this.#told.add(guid);
      ApplicationActions.setSnackbar({ message: KZ._(reason) });
    }
    if (isDefaultActive(part)) return undefined;
    const active = EventMonitoringStore.getState().active[part];
    EventMonitoringActions.passOverEvent(event);
    // Whoever has asked for it knows by now that there is nothing to see.
    const isSettled = reason !== OUT_OF_REACH && active.kind === 'event' && active.isChosen;
    if (isSettled) EventMonitoringActions.acknowledgeReceivedEvent(event);
    return 'none';
  }

  #restore(): void {
    clearTheWay(live);
    this.#shown = undefined;
    EventMonitoringActions.restoreLive();
  }

  /** Nothing changes beneath a finger. However often the stores change meanwhile, there is one wait for its end. */
  #change(apply: () => void): void {
    this.#released ??= untilReleased()?.then(() => {
      this.#released = undefined;
      this.#lookAgain(0);
    });
    if (this.#released) return;
    const rest = this.#changedAt + SHORTEST_STAY - performance.now();
    if (rest > 0) {
      this.#lookAgain(rest);
    } else {
      this.#changedAt = performance.now();
      apply();
    }
  }

  /** The earliest time counts that anybody has asked for since the last look. */
  #lookAgain(milliseconds: number): void {
    const at = steadyNow() + milliseconds;
    if (this.#life.signal.aborted || at >= this.#nextLook) return;
    this.#nextLook = at;
    clearTimeout(this.#timer);
    this.#timer = window.setTimeout(() => this.#follow(), Math.min(milliseconds, LONGEST_TIMER));
  }
}

const isDefaultActive = (part: EventPart): boolean =>
  EventMonitoringStore.getState().active[part].kind === 'default';

/** Whether the stores know that the user sees or hears this very event, or none. */
function isNoted(event: KZWEB2.EventMonitorLinkEvent | undefined, part: EventPart): boolean {
  const { shown } = EventMonitoringStore.getState();
  if (!event) return shown[part].kind === 'none';
  return isDefaultActive(part)
    ? shown[part].kind === 'default'
    : EventMonitoringStore.getShownEvent(part) === event;
}

/**
 * Whether the live page still has cameras of an event. They stay until its end, whatever has become of the recorder that it names. The
 * default link has no end, so this never holds for it.
 */
const isStillSeen = (event: KZWEB2.EventMonitorLinkEvent): boolean =>
  EventMonitoringStore.getShownEvent('picture') === event &&
  PanelStore.getCameras(live).length > 0 &&
  !EventMonitoringStore.holdsUpOthers(event);

function noteShown(events: readonly KZWEB2.EventMonitorLinkEvent[]): void {
  if (!EventMonitoringStore.hasNoted(events)) EventMonitoringActions.noteShownEvents(events);
}

function hold(held: HeldEvents): void {
  if (!EventMonitoringStore.hasHeld(held)) EventMonitoringActions.holdEvents(held);
}

const isOnPage = (pageId: string): boolean => ApplicationStore.getCurrentPageInfo().pageId === pageId;

/** Whether others have sent something in place of the live page. It makes way for events once nobody uses it. */
const isBehindSentView = (): boolean => isOnPage(PageTypes.videoPush) && EventMonitoringStore.isPlaying();

/** The lists in which that may be for which events call. */
const LISTED = [
  ServerActions.fetchCamerasSuccess,
  ServerActions.fetchAudioDevicesSuccess,
  ViewActions.fetchViewsSuccess,
  TourActions.fetchToursSuccess,
  EventMonitoringActions.fetchProfilesSuccess,
] as const;

const isSound = ({ eventLink }: KZWEB2.EventMonitorLinkEvent): boolean =>
  eventLink?.target?.type === KZWEB2.EventMonitorLinkTargetTypes.Sound;

/** Gives those events their turn that can be shown by now, or heard. Nobody hears an alarm of hours ago as if it had just come. */
function reconsider(): void {
  const passedOver = EventMonitoringStore.getState().occurrences.filter((each) => each.isPassedOver);
  const events = passedOver.flatMap(({ event }) => {
    const target = findTarget(event);
    return isSound(event) || (target && mayShow(target)) ? event : [];
  });
  if (events.length === 0) return;
  EventMonitoringActions.reconsiderEvents(events);
  const isNews = (each: Occurrence) =>
    isUnread(each) && !isKept(each) && each.happenedBy >= steadyNow() - MEMORY;
  playSounds(passedOver.filter(isNews).map(({ event }) => event));
}

/** Nothing is left to look into where all recorders have said that an event shows nothing. */
function readAimless(): void {
  const aimless = EventMonitoringStore.getState().occurrences.flatMap((occurrence) => {
    const type = occurrence.event.eventLink?.target?.type;
    return type === KZWEB2.EventMonitorLinkTargetTypes.None && isUnread(occurrence) ? occurrence.event : [];
  });
  const [first] = aimless; // what holds for one holds for all of them
  if (first && lookForTarget(first, steadyNow()).kind === 'none') EventMonitoringActions.readEvents(aimless);
}

/**
 * Every sound once, however many events call for it, also while video has stopped for inactivity: it calls the user back. Whoever
 * hears it on the live page has nothing left to look into.
 */
function playSounds(events: readonly KZWEB2.EventMonitorLinkEvent[]): void {
  if (!EventMonitoringStore.isPlaying() || ApplicationStore.isAppPaused()) return;
  const name = EventMonitoringStore.getActiveProfileName();
  const own = events.filter((event) => isSound(event) && event.eventLink?.profile?.name === name);
  const bySound = groupBy(own, ({ eventLink }) => `${eventLink?.target?.value}`);
  for (const [sound, alike] of bySound) {
    playSystemSound(sound, () => {
      if (isLiveWatched()) EventMonitoringActions.readEvents(alike);
    });
  }
}

/**
 * Calls when the user has cleared all that an event shows on the live page, or chooses another sound. Whatever else they
 * choose for that page is put into their own view, which ends the event first.
 */
function listenToUser(onTaken: (part: EventPart) => void): (() => void)[] {
  const takePicture = (id: string) => {
    if (id === live && PanelStore.isLiveAside() && PanelStore.getCameras(live).length === 0)
      onTaken('picture');
  };
  const takeSound = (id: string) => {
    if (id === live && EventMonitoringStore.getState().shown.sound.kind !== 'none') onTaken('sound');
  };
  return [
    appFlux.listenTo(PanelActions.deleteCamera, ({ id }) => takePicture(id)),
    appFlux.listenTo(PanelActions.clearPanelGroup, takePicture),
    appFlux.listenTo(PanelActions.clearPanelGroup, takeSound), // also before another view
    appFlux.listenTo(TourActions.setTour, ({ id }) => takeSound(id)),
    appFlux.listenTo(PanelActions.setAudioInput, ({ id }) => takeSound(id)),
    appFlux.listenTo(PanelActions.removeAudioInput, takeSound),
  ];
}
