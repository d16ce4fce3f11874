import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions, { type EventContent } from '../../actions/EventMonitoringActions';
import PanelActions, { applyView, type CreatedDigitalPtz } from '../../actions/PanelActions';
import { goToPreset } from '../../actions/ptzMoves';
import TourActions from '../../actions/TourActions';
import { type ActionReference, appFlux } from '../../libs/appFlux';
import { playSystemSound } from '../../libs/audio/SystemSound';
import { followStores } from '../../libs/followStores';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import { type EventTarget, findTarget, isTargetAwaited } from '../../stores/aggregators/eventLinks';
import { getViewData } from '../../stores/aggregators/View';
import CameraStore from '../../stores/CameraStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PanelStore from '../../stores/PanelStore';
import StartupStore from '../../stores/StartupStore';
import TourStore from '../../stores/TourStore';
import ViewStore from '../../stores/ViewStore';
import { recorderCameraOf, toCamera } from '../../types/Camera';
import { digitalPtzTypes } from '../../types/PtzTypes';
import type { ReceivedEvents } from '../../types/ReceivedEvent';
import { getAudioDeviceKey, getCameraKey } from '../../types/StoreUtils';
import { clearTheWay } from '../clearTheWay';

const { live } = PanelGroupTypes;

/** Milliseconds between two changes of the live page: with more, nobody could tell what has happened. */
const SHORTEST_STAY = 500;

/** Milliseconds. A timer that is set for longer runs out at once. */
const LONGEST_TIMER = 2 ** 31 - 1;

type Preset = { cameraKey: string; id: string };

/** What the live page shows of an event. */
type Shown = {
  /** What is meant, whichever event calls for it. */
  target: string;
  /** The keys of what could be shown of it. A recorder that answers late adds to them. */
  parts: readonly string[];
};

/**
 * Keeps the live page at what the active profile wants to show, and gives the user's own view back when that is nothing.
 * It compares the two after every change, so it doesn't matter what has led there.
 */
export class EventDisplay {
  #shown: Shown | undefined;
  #changedAt = Number.NEGATIVE_INFINITY;
  /** The next look, for the end of an event or after a change that came too soon. */
  #timer: number | undefined;
  /** Whether the user has put something else on the live page, which is their view from now on. */
  #isTaken = false;
  /** The links, by GUID, of which the user knows that they lead nowhere. */
  #told = new Set<string>();
  #profileName: string | undefined;
  /** Where the fisheye view is to look that an event has asked for, once its recorder has made it. */
  #preset: Preset | undefined;

  readonly #unsubscribes = [
    ...listenToUser(() => {
      this.#isTaken = true;
    }),
    appFlux.listenTo(PanelActions.createDigitalPtzForSlotComplete, (created) => this.#recall(created)),
    appFlux.listenTo(EventMonitoringActions.addReceivedEvents, playSounds),
    followStores(
      [
        EventMonitoringStore,
        StartupStore,
        ApplicationStore,
        APIFetchStore,
        CameraStore,
        ViewStore,
        TourStore,
        AudioDeviceStore,
      ],
      () => this.#follow(),
    ),
  ];

  stop(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    clearTimeout(this.#timer);
  }

  #follow(): void {
    clearTimeout(this.#timer);
    // Nothing is shown before the user's own view is there, nor behind a pause: what ends meanwhile is never seen.
    if (!StartupStore.isComplete() || ApplicationStore.isAppPaused()) return;
    if (this.#isTaken) this.#giveUp();
    const nextEnd = EventMonitoringStore.getNextEnd() ?? Number.POSITIVE_INFINITY;
    if (nextEnd <= Date.now()) {
      EventMonitoringActions.endOldEvents();
      return; // that leads back here
    }
    this.#lookAgain(nextEnd - Date.now());

    const name = EventMonitoringStore.getActiveProfileName();
    if (name !== this.#profileName) this.#told = new Set();
    this.#profileName = name;
    if (name !== undefined && !EventMonitoringStore.isPlaying()) return;
    const event = EventMonitoringStore.getActiveEvent();
    if (event) this.#show(event);
    else if (EventMonitoringStore.getRestoreAction()) this.#change(() => this.#restore());
  }

  #show(event: KZWEB2.EventMonitorLinkEvent): void {
    const target = findTarget(event);
    if (!target) {
      if (isTargetAwaited(event))
        this.#shown = undefined; // its recorder has logged out, and may bring it back
      else this.#passOver(event);
      return;
    }
    const sound = EventMonitoringStore.getActiveSound();
    const { content, shown, preset } = withSound(describe(target), sound && findTarget(sound));
    const before = EventMonitoringStore.getRestoreAction() && this.#shown;
    // A new event begins the tour anew that the user has ended at an earlier one.
    const isEnded =
      content.tourId !== undefined && content.tourId !== TourStore.getActiveTourId(live) && !isNoted(event);
    const isThere =
      !isEnded && before?.target === shown.target && shown.parts.every((part) => before.parts.includes(part));
    if (!isThere) {
      this.#change(() => {
        EventMonitoringActions.setRestoreAction();
        clearTheWay(live);
        this.#shown = shown;
        this.#preset = preset;
        EventMonitoringActions.showEvent({ event, ...content });
      });
      return;
    }
    this.#shown = shown;
    // The same picture for another reason: only the frame around it may change.
    if (!isNoted(event)) EventMonitoringActions.showEvent({ event });
  }

  /** The event whose camera has gone is over. One that calls for nothing that exists doesn't begin. */
  #passOver(event: KZWEB2.EventMonitorLinkEvent): void {
    if (EventMonitoringStore.getShownEvent() === event) {
      EventMonitoringActions.deleteReceivedEvent(event);
      return;
    }
    const guid = event.eventLink?.guid ?? '';
    if (!this.#told.has(guid)) {
      this.#told.add(guid);
      ApplicationActions.setSnackbar({ message: KZ._('What an event was to show does not exist.') });
    }
    EventMonitoringActions.passOverEvent(event);
  }

  #recall({ id, camera }: CreatedDigitalPtz): void {
    const view = recorderCameraOf(camera);
    const preset = this.#preset;
    if (id !== live || !view || !preset || getCameraKey(view.sourceCamera) !== preset.cameraKey) return;
    this.#preset = undefined;
    goToPreset(view, new KZWEB2.PtzPreset(preset.id));
  }

  #restore(): void {
    clearTheWay(live);
    this.#shown = this.#preset = undefined;
    EventMonitoringActions.restoreLive();
  }

  #giveUp(): void {
    this.#isTaken = false;
    this.#shown = this.#preset = undefined;
    EventMonitoringActions.deleteRestoreAction();
    EventMonitoringActions.deleteActiveProfileEvent();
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

/** Whether the stores know that the live page shows this very event. */
function isNoted(event: KZWEB2.EventMonitorLinkEvent): boolean {
  const { shown, active } = EventMonitoringStore.getState();
  return active.kind === 'default'
    ? shown.kind === 'default'
    : EventMonitoringStore.getShownEvent() === event;
}

type Description = { content: Omit<EventContent, 'event'>; shown: Shown; preset?: Preset };

/** What a target puts on the live page. */
function describe(target: EventTarget): Description {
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
    case 'audio':
      return {
        content: { audioInput: target.device },
        shown: { target: `audio ${getAudioDeviceKey(target.device)}`, parts: [] },
      };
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

/** A view that has a sound of its own keeps that. */
function withSound(description: Description, sound?: EventTarget): Description {
  const { content, shown } = description;
  if (sound?.kind !== 'audio' || content.audioInput) return description;
  const parts = [...shown.parts, `audio ${getAudioDeviceKey(sound.device)}`];
  return { ...description, content: { ...content, audioInput: sound.device }, shown: { ...shown, parts } };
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

/** Calls when the user puts something else on the live page while an event has it. */
function listenToUser(onTaken: () => void): (() => void)[] {
  const isAside = () => EventMonitoringStore.getRestoreAction() !== undefined;
  const note = (id: string) => {
    // An event's tour changes the panels as well, and the scroll view follows the cameras by itself.
    const isByItself = TourStore.getActiveTourId(live) !== undefined || PanelStore.isScrollView();
    if (id === live && isAside() && !isByItself) onTaken();
  };
  const changes: readonly ActionReference<{ id: string }>[] = [
    PanelActions.setView,
    PanelActions.setClientView,
    PanelActions.setCameras,
    PanelActions.setCamera,
    PanelActions.deleteCamera,
    PanelActions.swapPanels,
  ];
  return [
    ...changes.map((action) => appFlux.listenTo(action, ({ id }) => note(id))),
    appFlux.listenTo(PanelActions.setLayout, ({ id }) => id === live && isAside() && onTaken()),
    appFlux.listenTo(PanelActions.clearPanelGroup, (id) => id === live && isAside() && onTaken()),
    appFlux.listenTo(TourActions.setTour, ({ id }) => id === live && isAside() && onTaken()),
  ];
}
