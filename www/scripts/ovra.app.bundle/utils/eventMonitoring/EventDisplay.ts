import { steadyNow } from '@brinmoor/chain';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions, { type EventContent } from '../../actions/EventMonitoringActions';
import PanelActions, { applyView, type CreatedDigitalPtz } from '../../actions/PanelActions';
import { goToPreset } from '../../actions/ptzMoves';
import TourActions from '../../actions/TourActions';
import { appFlux } from '../../libs/appFlux';
import { playSystemSound } from '../../libs/audio/SystemSound';
import { followStores } from '../../libs/followStores';
import { LONGEST_TIMER } from '../../libs/longestTimer';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { type EventTarget, findTarget, isTargetAwaited } from '../../stores/aggregators/eventLinks';
import { may, REFUSALS } from '../../stores/aggregators/may';
import { getViewData } from '../../stores/aggregators/View';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import HostDeviceStore from '../../stores/HostDeviceStore';
import PanelStore from '../../stores/PanelStore';
import StartupStore from '../../stores/StartupStore';
import TourStore from '../../stores/TourStore';
import ViewStore from '../../stores/ViewStore';
import { recorderCameraOf, toCamera } from '../../types/Camera';
import { digitalPtzTypes } from '../../types/PtzTypes';
import type { EventPart, ReceivedEvents } from '../../types/ReceivedEvent';
import { getCameraKey } from '../../types/StoreUtils';
import { clearTheWay } from '../clearTheWay';
import { restoreOwnSound, restoreOwnView } from '../restoreOwnView';

const { live } = PanelGroupTypes;

/** Milliseconds between two changes of the live page: with more, nobody could tell what has happened. */
const SHORTEST_STAY = 500;

type Preset = { cameraKey: string; id: string };

/** What the live page shows of an event. */
type Shown = {
  /** What is meant, whichever event calls for it. */
  target: string;
  /** The keys of what could be shown of it. A recorder that answers late adds to them. */
  parts: readonly string[];
};

/**
 * Keeps the live page at what the active profile wants to show, and gives the user's own view back when that is nothing. The
 * same goes for what is heard, which never changes the picture. It compares what is wanted and what is there after every
 * change, so it doesn't matter what has led there.
 */
export class EventDisplay {
  #shown: Shown | undefined;
  #changedAt = Number.NEGATIVE_INFINITY;
  /** The next look, for the end of an event or after a change that came too soon. */
  #timer: number | undefined;
  /** What the user has had enough of. */
  #taken = new Set<EventPart>();
  /** The links, by GUID, of which the user knows that they lead nowhere. */
  #told = new Set<string>();
  #profileName: string | undefined;
  /** Where the fisheye view is to look that an event has asked for, once its recorder has made it. */
  #preset: Preset | undefined;
  /** Whether the view that an event shows has a sound of its own. */
  #hasOwnSound = false;

  readonly #unsubscribes = [
    ...listenToUser((part) => {
      this.#taken.add(part);
      this.#lookAgain(0);
    }),
    appFlux.listenTo(PanelActions.createDigitalPtzForSlotComplete, (created) => this.#recall(created)),
    appFlux.listenTo(EventMonitoringActions.addReceivedEvents, playSounds),
    // Whoever has tapped a notification waits for an answer.
    appFlux.listenTo(EventMonitoringActions.openEvent, ({ event: { eventLink } }) =>
      this.#told.delete(eventLink?.guid ?? ''),
    ),
    followStores(() => this.#follow()),
  ];

  stop(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    clearTimeout(this.#timer);
  }

  #follow(): void {
    clearTimeout(this.#timer);
    // Nothing is shown before the user's own view is there, nor behind a pause: what ends meanwhile is never seen.
    if (!StartupStore.isComplete() || ApplicationStore.isAppPaused()) return;
    if (this.#taken.has('picture')) restoreOwnView();
    if (this.#taken.has('sound')) restoreOwnSound();
    this.#taken.clear();
    const nextEnd = EventMonitoringStore.getNextEnd() ?? Number.POSITIVE_INFINITY;
    if (nextEnd <= steadyNow()) {
      EventMonitoringActions.endOldEvents();
      return; // that leads back here
    }
    const ends = [nextEnd, getShownEnd()].filter((end) => end > steadyNow());
    this.#lookAgain(Math.min(...ends) - steadyNow());

    const name = EventMonitoringStore.getActiveProfileName();
    if (name !== this.#profileName) this.#told = new Set();
    this.#profileName = name;
    if (name !== undefined && !EventMonitoringStore.isPlaying()) return;
    const showPicture = this.#comparePicture();
    const playSound = this.#compareSound();
    if (!showPicture && !playSound) return;
    this.#change(() => {
      showPicture?.();
      playSound?.();
    });
  }

  /** Gives what is to be done for the user to see what is wanted; nothing when they do. */
  #comparePicture(): (() => void) | undefined {
    this.#hasOwnSound = false;
    const event = EventMonitoringStore.getActiveEvent('picture');
    if (!event) return PanelStore.isLiveAside() ? () => this.#restore() : undefined;
    const target = findTarget(event);
    if (!target || target.kind === 'audio') {
      if (!isTargetAwaited(event)) {
        this.#passOver(event, 'picture');
        return undefined;
      }
      this.#shown = undefined; // its recorder has logged out, and may bring it back
      return getShownEnd() <= steadyNow() ? () => this.#restore() : undefined;
    }
    if (target.kind === 'camera' && !may('watch', toCamera(target.camera))) {
      this.#passOver(event, 'picture', REFUSALS.watch);
      return undefined;
    }
    const { content, shown, preset } = describe(target);
    this.#hasOwnSound = Boolean(content.audioInput);
    const before = PanelStore.isLiveAside() ? this.#shown : undefined;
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
        this.#preset = preset;
        EventMonitoringActions.showEvent({ event, ...content });
      };
    }
    this.#shown = shown;
    // The same picture for another reason: only the frame around it may change.
    if (!isNoted(event, 'picture')) EventMonitoringActions.showEvent({ event });
    return undefined;
  }

  /** The same for what they hear: the microphone of an event, unless a newer view has a sound of its own. */
  #compareSound(): (() => void) | undefined {
    const event = EventMonitoringStore.getActiveEvent('sound');
    const target = event && findTarget(event);
    if (event && !target && !isTargetAwaited(event)) {
      this.#passOver(event, 'sound');
      return undefined;
    }
    const isWanted =
      HostDeviceStore.getAudioPlaybackSupported() &&
      (!this.#hasOwnSound || EventMonitoringStore.isSoundNewest());
    const device = isWanted && target?.kind === 'audio' ? target.device : undefined;
    if (device !== PanelStore.getEventInput())
      return () => EventMonitoringActions.hearEvent({ event, device });
    if (!isNoted(event, 'sound')) EventMonitoringActions.hearEvent({ event, device });
    return undefined;
  }

  /** The event whose camera has gone is over. One that calls for nothing that can be shown doesn't begin. */
  #passOver(
    event: KZWEB2.EventMonitorLinkEvent,
    part: EventPart,
    reason: string = KZ.N_('What an event was to show does not exist.'),
  ): void {
    if (EventMonitoringStore.getShownEvent(part) === event) {
      EventMonitoringActions.deleteReceivedEvent(event);
      return;
    }
    const guid = event.eventLink?.guid ?? '';
    if (!this.#told.has(guid)) {
      this.#told.add(guid);
      ApplicationActions.setSnackbar({ message: KZ._(reason) });
    }
    EventMonitoringActions.passOverEvent(event);
  }

  #recall({ id, camera }: CreatedDigitalPtz): void {
    const view = recorderCameraOf(camera);
    const preset = this.#preset;
    if (id !== live || !view || !preset || getCameraKey(view.sourceCamera) !== preset.cameraKey) return;
    this.#preset = undefined;
    if (!PanelStore.isLiveAside()) return; // the user's own view of that camera
    goToPreset(view, preset);
  }

  #restore(): void {
    clearTheWay(live);
    this.#shown = this.#preset = undefined;
    EventMonitoringActions.restoreLive();
  }

  #change(apply: () => void): void {
    const rest = this.#changedAt + SHORTEST_STAY - performance.now();
    if (rest > 0) {
      this.#lookAgain(rest);
    } else {
      this.#changedAt = performance.now();
      apply();
    }
  }

  #lookAgain(milliseconds: number): void {
    clearTimeout(this.#timer);
    if (!Number.isFinite(milliseconds)) return;
    this.#timer = window.setTimeout(() => this.#follow(), Math.min(milliseconds, LONGEST_TIMER));
  }
}

/** Whether the stores know that the user sees or hears this very event, or none. */
function isNoted(event: KZWEB2.EventMonitorLinkEvent | undefined, part: EventPart): boolean {
  const { shown, active } = EventMonitoringStore.getState();
  if (!event) return shown[part].kind === 'none';
  return active[part].kind === 'default'
    ? shown[part].kind === 'default'
    : EventMonitoringStore.getShownEvent(part) === event;
}

/**
 * When the event is over that the user sees, by `steadyNow`: another one may be active by now, and wait for what it is to
 * show. What the profile's list has lost is over.
 */
function getShownEnd(): number {
  const { shown, receivedEvents } = EventMonitoringStore.getState();
  const { picture } = shown;
  if (picture.kind !== 'event') return Number.POSITIVE_INFINITY;
  const held = receivedEvents.find(({ event }) => event === picture.event);
  const isLost = !held && EventMonitoringStore.getActiveProfile()?.showEventsList;
  return isLost ? Number.NEGATIVE_INFINITY : ((held ?? picture).endsAt ?? Number.POSITIVE_INFINITY);
}

type Description = { content: Omit<EventContent, 'event'>; shown: Shown; preset?: Preset };

/** What a target shows on the live page. */
function describe(target: Exclude<EventTarget, { kind: 'audio' }>): Description {
  switch (target.kind) {
    case 'view': {
      const { layout, cameras, audio } = applyView(getViewData(live, target.view));
      const parts = cameras.map(({ slot, camera }) => `${slot} ${camera.key}`);
      return {
        content: { panels: { layout, cameras }, audioInput: audio?.source ?? null },
        shown: {
          target: `view ${ViewStore.generateHistoryName(target.view)}`,
          parts: audio ? [...parts, audio.key] : parts,
        },
      };
    }
    case 'tour':
      return { content: { tourId: target.id }, shown: { target: `tour ${target.id}`, parts: [] } };
    case 'camera': {
      const { camera, preset } = target;
      const key = getCameraKey(camera);
      const kind = preset === undefined ? undefined : findViewKind(camera);
      const panel = { camera: toCamera(camera), slot: 0, ...(kind && { digitalPtzType: kind }) };
      return {
        content: { panels: { layout: LayoutTypes[0], cameras: [panel] } },
        shown: { target: `camera ${key} ${kind && preset}`, parts: [] },
        preset: kind && preset ? { cameraKey: key, id: preset } : undefined,
      };
    }
  }
}

/** The kind of fisheye view to which a camera's digital presets belong, if it has any. */
const findViewKind = ({ digitalPtzTypes: kinds }: KZWEB2.Camera) =>
  kinds.find((kind, index) => index < 2 && kind !== digitalPtzTypes.normal);

/** Every sound once, however many events call for it, also while video has stopped for inactivity: it calls the user back. */
function playSounds({ events }: ReceivedEvents): void {
  if (!EventMonitoringStore.getState().isPlaying || ApplicationStore.isAppPaused()) return;
  const name = EventMonitoringStore.getActiveProfileName();
  const sounds = events
    .filter(({ eventLink }) => eventLink?.profile?.name === name)
    .flatMap(({ eventLink }) => eventLink?.target ?? [])
    .filter(({ type }) => type === KZWEB2.EventMonitorLinkTargetTypes.Sound)
    .map(({ value }) => `${value}`);
  for (const sound of new Set(sounds)) playSystemSound(sound);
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
