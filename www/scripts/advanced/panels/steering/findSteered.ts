import { Camera } from '../../../api-v2/video/Camera';
import { panelCount } from '../../core/limits';
import type { PanelIndex } from '../../core/messages';
import type { Chosen, PanelItem } from '../../core/records';
import { findMeant } from '../../items/findMeant';
import { state } from '../../state/state';
import { isAway, isForSteering } from './isSteerable';

/** The camera that the drawer steers, and the panel that shows it. For one whose system is away, it waits. */
export type Steered = { readonly panel: PanelIndex; readonly camera: Camera; readonly isAway?: boolean };

const isOffered = (item: PanelItem): item is Camera => item instanceof Camera && isForSteering(item);

/** What the user has chosen, and what the drawer has steered where they hadn't, the last one first. */
let wanted: readonly Chosen[] = [];
/** Of that, what the user has chosen. */
let known: readonly Chosen[] = [];

/** What the drawer steers now, or would if it were open. It stays with its camera until the user chooses another one. */
export function findSteered(): Steered | undefined {
  const { chosen } = state.currentPanelItems;
  wanted = [...chosen.filter((choice) => !known.includes(choice)), ...wanted].slice(0, panelCount);
  known = chosen;
  const meant = findMeant(isOffered, wanted);
  if (!meant) return undefined;
  const { panel, item: camera } = meant;
  wanted = [meant, ...wanted.filter(({ item }) => item !== camera)];
  return { panel, camera, isAway: isAway(camera) };
}
