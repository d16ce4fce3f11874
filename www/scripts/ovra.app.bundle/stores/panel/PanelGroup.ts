import type { PlaybackState } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../../api-v2';
import type { AppliedView, PanelCameras, PanelDisplay, PlayerGroupRef } from '../../actions/PanelActions';
import { FIRST_LIVE_LAYOUT, LayoutTypes } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { ClientView } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import type { ViewData } from '../../types/ViewData';
import type { HiddenPanel } from './hiddenPanels';
import type { SoundChoice } from './sound';

/** Panels that are chosen for something, in the order in which they were. */
export type PanelSelection = {
  /** One of `PanelSelectionTypes`. */
  id: string;
  slots: readonly number[];
  /** At most one. */
  audio: readonly KZWEB2.AudioDevice[];
};

/** The panels that one page shows. */
export type PanelGroup = {
  layout: KZWEB2.Layout;
  display: PanelDisplay;
  /** The panel whose menu is open, or for which the next camera is picked. */
  selectedSlot?: number;
  /** In the order of their slots. */
  cameras: readonly LiveCamera[];
  /** A mechanical camera that has come back after an event comes without the pad: nobody has asked to turn it now. */
  focus?: Pick<LiveCamera, 'camera' | 'slot'> & { hasComeBack?: boolean };
  audioInput?: KZWEB2.AudioDevice;
  sound?: SoundChoice;
  /** What an event lets the user hear in place of `audioInput`, which comes back after it. */
  eventInput?: KZWEB2.AudioDevice;
  /** Whom the user has chosen to talk to. While an event is heard, they answer that (`findAudioOutput`). */
  audioOutput?: KZWEB2.AudioDevice;
  /** The key of the microphone of an event that the user doesn't answer: they have chosen `audioOutput` beside it. */
  unanswered?: string;
  /** What it is to show as soon as that can be shown. Each camera keeps its place here, and so does the sound. */
  waiting?: ClientView;
  /** The recorders' view that it shows, until the user changes the panels. Recorders that list it late add to it. */
  view?: Pick<AppliedView<ViewData>, 'view' | 'whole' | 'historyName' | 'ownerKeys'>;
  /** A view from a larger device, which stays whole until the user puts something else into the panels that are left. */
  larger?: ClientView;
  /** Cameras for which the layout has no panel, or which the scroll view shows elsewhere. The next layout with room has them back. */
  hidden?: readonly HiddenPanel[];
  /** The panels for which the user has picked their cameras, the latest at the end. */
  picked?: readonly number[];
  /** What the live page shows without anybody having arranged it: a page of all cameras, or what the user looks at meanwhile. */
  passing?: PanelCameras['passing'];
  selections: readonly PanelSelection[];
  /** 1 plays, 0 stands still. */
  playbackSpeed: number;
  /** By slot. */
  playbackStates: Readonly<Record<number, PlaybackState>>;
  player?: PlayerGroupRef;
  /** The last seek. It also counts for players that come later, as when a search result opens its page. */
  seek?: { time: Date; isTaken: boolean };
};

type PanelGroupDefinition = Pick<PanelGroup, 'layout' | 'display' | 'cameras'> & { id: string };

const define = (id: string): PanelGroupDefinition => ({
  id,
  layout: id === PanelGroupTypes.live ? FIRST_LIVE_LAYOUT : LayoutTypes[0],
  display: { osd: true, ptz: false },
  cameras: [],
});

/** What each panel group begins with. */
export const PrimaryPanelGroupDefinitions = Object.values(PanelGroupTypes).map(define);

const createGroup = ({ id, ...definition }: PanelGroupDefinition): PanelGroup => ({
  ...definition,
  selections: [],
  playbackSpeed: id === PanelGroupTypes.search ? 0 : 1, // a recording waits until the user plays it
  playbackStates: {},
});

/** By id. */
export const initialGroups: Readonly<Record<string, PanelGroup>> = Object.fromEntries(
  PrimaryPanelGroupDefinitions.map((definition) => [definition.id, createGroup(definition)]),
);

/** What any other group begins with. */
export const emptyGroup: PanelGroup = createGroup(define(''));
