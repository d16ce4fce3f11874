import { Camera } from '../../../api-v2/video/Camera';
import { panelCount } from '../../core/limits';
import type { PanelIndex } from '../../core/messages';
import type { Chosen, PanelItem } from '../../core/records';
import type { Mode } from '../../core/types';
import { findMeant } from '../../items/findMeant';
import { isView } from '../../items/isView';
import { state } from '../../state/state';
import { isSteerable } from './isSteerable';

/** The camera that the drawer steers, and the panel that shows it. Where that isn't possible for the moment, it waits. */
export type Steered = { readonly panel: PanelIndex; readonly camera: Camera; readonly isWaiting?: boolean };

/** The mode in which each camera could be steered. There it is offered from then on, whatever its system says, or doesn't. */
const offeredIn = new WeakMap<Camera, Mode>();

function isOffered(item: PanelItem): item is Camera {
  if (!(item instanceof Camera)) return false;
  // A digital-PTZ view can be steered as soon as it is made.
  if (isSteerable(item) || isView(item)) offeredIn.set(item, state.modes.main);
  return offeredIn.get(item) === state.modes.main;
}

/** What the user has chosen, and what the drawer has steered where they hadn't, the last one first. */
let wanted: readonly Chosen[] = [];
/** What the user had chosen last when that was looked at. */
let known: Chosen | undefined;

function want(choice: Chosen): void {
  wanted = [choice, ...wanted.filter(({ item }) => item !== choice.item)].slice(0, panelCount);
}

/** What the drawer steers now, or would if it were open. It stays with its camera until the user chooses another one. */
export function findSteered(): Steered | undefined {
  const [latest] = state.currentPanelItems.chosen;
  if (latest && latest !== known) want(latest);
  known = latest;
  const meant = findMeant(isOffered, wanted);
  if (!meant) return undefined;
  want(meant);
  return { panel: meant.panel, camera: meant.item, isWaiting: !isSteerable(meant.item) };
}
