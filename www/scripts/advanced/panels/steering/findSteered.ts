import { Camera } from '../../../api-v2/video/Camera';
import type { PanelIndex } from '../../core/messages';
import type { Chosen, PanelItem } from '../../core/records';
import { mode } from '../../core/types';
import { findMeant } from '../../items/findMeant';
import { isView } from '../../items/isView';
import { state } from '../../state/state';
import { isSteerable } from './isSteerable';

/** The camera that the drawer steers, and the panel that shows it. Where that isn't possible for the moment, it waits. */
export type Steered = { readonly panel: PanelIndex; readonly camera: Camera; readonly isWaiting?: boolean };

/** Those that could be steered. In live mode they are offered from then on, whatever their systems say, or don't. */
const wasSteerable = new WeakSet<Camera>();

function isOffered(item: PanelItem): item is Camera {
  if (!(item instanceof Camera)) return false;
  if (isSteerable(item)) wasSteerable.add(item);
  // A digital-PTZ view can be steered as soon as it is made.
  return isView(item) || (state.modes.main === mode.live && wasSteerable.has(item));
}

/** What was steered last, also where the user had chosen something else. */
let last: Chosen | undefined;
/** What the user had chosen last by then. */
let known: Chosen | undefined;

/** What the drawer steers now, or would if it were open. It stays with its camera until the user chooses another one. */
export function findSteered(): Steered | undefined {
  const { chosen } = state.currentPanelItems;
  const news = chosen[0] === known ? [] : chosen.slice(0, 1);
  known = chosen[0];
  const meant = findMeant(isOffered, [...news, ...(last ? [last] : []), ...chosen]);
  if (!meant) return undefined;
  last = meant;
  return { panel: meant.panel, camera: meant.item, isWaiting: !isSteerable(meant.item) };
}
