/*
 * Shows a row for each loaded system whose cameras the user may list, with its cameras and
 * microphones as children. LiveSection decides when to draw and mark, and asks this class for
 * rows, marks and the text of an empty list. A press on a camera or microphone only publishes
 * messages. What the bus then reports about sound is kept in `#listening`, so a microphone's
 * picture, note and mark follow the reports and not the press.
 */
import type { AudioDevice } from '../../api-v2/video/AudioDevice';
import { Camera } from '../../api-v2/video/Camera';
import { publish, subscribe } from '../core/bus';
import type { NodeConfig } from '../core/elements';
import type { SystemRecord } from '../core/records';
import { _ } from '../core/texts';
import { mode, sidebar } from '../core/types';
import { cameraRow } from '../items/cameraRow';
import { listFillable, takeAround } from '../items/fill';
import { followVideo, hasVideo } from '../items/hasVideo';
import { inOrder } from '../items/inOrder';
import { keyOf } from '../items/keyOf';
import { listShown } from '../items/listShown';
import { showThumbnails } from '../items/showThumbnails';
import type { TreeRow } from '../kit/tree/TreeRow';
import { getLoadedSystems } from '../state/queries';
import { may } from '../state/rights';
import { state } from '../state/state';
import { isAnyExpected } from '../systems/connectSystem';
import { LiveSection } from './LiveSection';

/**
 * All three conditions must hold, so a device that serves searches only is left out even if it is
 * enabled.
 */
const isAudible = ({ enabled, supportsInput, isSearchOnly }: AudioDevice): boolean =>
  enabled && supportsInput && !isSearchOnly;

/** The microphone that is being listened to, and why it isn't heard for now. */
type Listening = { readonly input: AudioDevice; readonly silence?: string };

/** The cameras and microphones of the loaded systems, in the left column. */
export class LiveInputsList {
  readonly #section: LiveSection<Camera | AudioDevice>;
  #listening: Listening | undefined;

  constructor({ node }: NodeConfig) {
    this.#section = new LiveSection({
      node,
      section: sidebar.cameras,
      label: _('Cameras'),
      redrawOn: [
        'serverLoaded',
        'serverLoggedOut',
        'serverCamerasUpdated',
        'serverAudioInputsLoaded',
        'systemNameChanged',
        'multipleServersLoaded',
      ],
      // These callbacks read `#section`, which is assigned only when the LiveSection constructor
      // has returned. That works because a first drawing is put off with `setTimeout`.
      listRows: () => this.#listRows(),
      listMarks: () => this.#listMarks(),
      // This is asked only when there are no rows. While its text is shown, LiveSection redraws on
      // progress, so it can change from one message to the other.
      explain: () => (isAnyExpected() ? _('Connecting…') : _('No available Cameras')),
    });
    showThumbnails(this.#section.tree);
    followVideo(() => this.#section.redraw());
    this.#followSound();
  }

  #followSound(): void {
    const listenTo = (listening: Listening | undefined) => {
      // Outside live mode the report is dropped, and `#listening` stays as it was.
      if (state.modes.main !== mode.live) return; // a search has a sound of its own
      this.#listening = listening;
      this.#section.redraw();
    };
    subscribe('audioInputAttached', (input) => listenTo({ input }));
    subscribe('audioInputInterrupted', (input, silence) => listenTo({ input, silence }));
    subscribe('audioInputDetached', () => listenTo(undefined));
    // The mode isn't checked here: a microphone of a system that is logged out is forgotten in any
    // mode. No redraw is needed, as `serverLoggedOut` is among the messages in `redrawOn`.
    subscribe('serverLoggedOut', ({ server }) => {
      if (this.#listening?.input.server.id === server.id) this.#listening = undefined;
    });
  }

  #listRows(): TreeRow<Camera | AudioDevice>[] {
    const compare = inOrder(this.#section.order);
    return getLoadedSystems()
      .filter(({ server }) => may('listCameras', server))
      .toSorted((one, other) => compare(one.server, other.server))
      .map((system) => this.#drawSystem(system));
  }

  #drawSystem(system: SystemRecord): TreeRow<Camera | AudioDevice> {
    const { server } = system;
    return {
      key: server.id,
      name: server.name,
      id: `live-${server.id}`,
      look: 'selectionList LiveList',
      cargo: { kind: 'system', system },
      // Given as a function, so that the inputs are filtered and sorted when the tree calls it,
      // not while the system's row is made.
      children: () => this.#drawInputs(system),
    };
  }

  /**
   * Cameras come before microphones, and each kind is sorted by itself, so the chosen order never
   * mixes them.
   */
  #drawInputs({ server, cameras, audio }: SystemRecord): TreeRow<Camera | AudioDevice>[] {
    const compare = inOrder(this.#section.order);
    const listed = cameras.filter((camera) => may('watch', camera)).toSorted(compare);
    const heard = audio.filter(isAudible).toSorted(compare);
    return [
      ...listed.map((camera) => ({
        ...cameraRow(camera),
        id: `cam-${camera.id}_${server.id}`,
        onOpen: () => this.#open(camera),
      })),
      ...heard.map((input) => this.#drawInput(input)),
    ];
  }

  /**
   * The input is compared by key, so another object with the same key counts as the one listened
   * to. Only a silence with text changes picture and note: "muted" would give `speaker_disconnect`
   * and "- (muted)". An input that is heard looks like an idle one, apart from its mark.
   */
  #drawInput(input: AudioDevice): TreeRow<AudioDevice> {
    const key = keyOf(input);
    const listening = this.#listening && keyOf(this.#listening.input) === key ? this.#listening : undefined;
    return {
      key,
      name: input.name,
      item: input,
      picture: listening?.silence ? 'speaker_disconnect' : 'speaker_on',
      note: listening?.silence ? `- (${listening.silence})` : undefined,
      id: `audio-${input.id}_${input.server.id}`,
      look: 'selection Audio',
      marks: [key],
      cargo: { kind: 'audioInput', input },
      // An interrupted input still counts as listened to, so a press detaches it and doesn't
      // attach it again.
      onOpen: () => (listening ? publish('detachAudioInput') : publish('attachAudioInput', input)),
    };
  }

  #listMarks(): string[] {
    const cameras = listShown().flatMap(({ item }) =>
      item instanceof Camera ? keyOf(item.sourceCamera) : [],
    );
    return this.#listening ? [...cameras, keyOf(this.#listening.input)] : cameras;
  }

  /** Shows a camera in the panel that fills the room, or else in the first one, with those that follow it in the others. */
  #open(camera: Camera): void {
    // A camera with neither `ptz` nor video is not opened, and the panels stay as they are.
    if (!camera.ptz && !hasVideo(camera)) return;
    const { zoomedPanel, layout } = state.currentPanelItems;
    if (zoomedPanel !== undefined) {
      publish('attachItemPanel', zoomedPanel, camera);
      return;
    }
    // The list is asked for in the order of the rows, so the neighbours of a camera here follow
    // the order chosen for the tree.
    const cameras = listFillable(this.#section.order);
    const position = cameras.indexOf(camera);
    // A camera that isn't in the list has position -1 and is shown alone. `wanted` then has one
    // entry, so panel 0 is filled and the others are left as they are.
    const wanted = position < 0 ? [camera] : takeAround(cameras, position, layout.length);
    for (const [panel, item] of wanted.entries()) publish('attachItemPanel', panel, item);
  }
}
