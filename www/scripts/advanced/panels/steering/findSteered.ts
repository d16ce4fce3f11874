import { Camera } from '../../../api-v2/video/Camera';
import type { PanelIndex } from '../../core/messages';
import type { PanelItem } from '../../core/records';
import { findMeant } from '../../items/findMeant';
import { isSteerable } from './isSteerable';

/** The camera that the drawer steers, and the panel that shows it. */
export type Steered = { readonly panel: PanelIndex; readonly camera: Camera };

const isOffered = (item: PanelItem): item is Camera => item instanceof Camera && isSteerable(item);

/** What the drawer steers now, or would if it were open. */
export function findSteered(): Steered | undefined {
  const meant = findMeant(isOffered);
  return meant && { panel: meant.panel, camera: meant.item };
}
