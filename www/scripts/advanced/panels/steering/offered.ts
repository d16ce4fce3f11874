import { Camera } from '../../../api-v2/video/Camera';
import type { PanelIndex } from '../../core/messages';
import { state } from '../../state/state';
import { isSteerable } from './isSteerable';

/** A camera that the drawer can steer, and the panel that shows it. */
export type Steered = { readonly panel: PanelIndex; readonly camera: Camera };

/** What the drawer can steer now, in the order of the panels. */
export const listOffered = (): Steered[] =>
  state.currentPanelItems.items.flatMap((item, panel) =>
    item instanceof Camera && isSteerable(item) ? { panel, camera: item } : [],
  );
