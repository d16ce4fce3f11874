import type { PlaybackState } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../../api-v2';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { LiveCamera } from '../../types/LiveCamera';

/** The panels that one page shows. */
export type PanelGroup = {
  layout?: KZWEB2.Layout;
  /** In the order of their slots. */
  cameras: readonly LiveCamera[];
  focus?: LiveCamera;
  audioInput?: KZWEB2.AudioDevice;
  audioOutput?: KZWEB2.AudioDevice;
  selections: readonly { id: string }[];
  /** 1 plays, 0 stands still. */
  playbackSpeed: number;
  /** By slot. */
  playbackStates: Readonly<Record<number, PlaybackState>>;
};

export const emptyGroup: PanelGroup = { cameras: [], selections: [], playbackSpeed: 1, playbackStates: {} };

/** By id. A recording waits until the user plays it. */
export const initialGroups: Readonly<Record<string, PanelGroup>> = {
  ...Object.fromEntries(Object.values(PanelGroupTypes).map((id) => [id, emptyGroup])),
  [PanelGroupTypes.search]: { ...emptyGroup, playbackSpeed: 0 },
};
