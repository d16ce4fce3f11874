import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { ThumbnailSearchInfo } from '../../api-v2/video/ThumbnailSearchInfo';
import { publish } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { mode } from '../core/types';
import type { Cargo } from '../kit/drag/Cargo';
import { makeDropTarget } from '../kit/drag/dropTargets';
import { type Load, makeDragSource } from '../kit/drag/makeDragSource';
import { recognizeGestures } from '../kit/pointer/recognizeGestures';
import { state } from '../state/state';
import type { MapVisits } from './MapVisits';
import type { ShownItem } from './ShownItem';
import { isWelcome, takeCargo } from './takeCargo';

type Handled = {
  readonly node: HTMLElement;
  readonly index: PanelIndex;
  readonly canvas: HTMLCanvasElement;
  readonly visits: MapVisits;
  readonly getShown: () => ShownItem | undefined;
  readonly signal?: AbortSignal;
};

/** Lets the user open what a panel shows, drag the panel onto another one, so that they change places, and drop things on it. */
export function handlePanel(panel: Handled): void {
  const { node, index, getShown, signal } = panel;
  recognizeGestures(node, signal);
  const onDoubleTap = (event: Event) => {
    event.stopPropagation();
    if (event.target instanceof Element) open(panel, event.target);
  };
  const onKeyDown = ({ key, target }: KeyboardEvent) => {
    if (key === 'Enter' && target === node) open(panel, node);
  };
  node.addEventListener('doubletap', onDoubleTap, { signal });
  node.addEventListener('keydown', onKeyDown, { signal });

  makeDragSource(node, () => takeUp(panel), { signal });
  const target = {
    accepts: (cargo: Cargo) => isWelcome(cargo, index, getShown()?.item()),
    onDrop: (cargo: Cargo) => {
      takeCargo(cargo, index, getShown()?.item());
      // What the user has in hand keeps the focus, and with it the keys that steer. What they bring from elsewhere is chosen.
      if (cargo.kind === 'panel') node.focus({ preventScroll: true });
      else publish('selectedPanel', index);
    },
  };
  makeDropTarget(node, target, signal);
}

/** What a double tap means, on the panel or on something in it. */
function open({ index, visits, getShown }: Handled, target: Element): void {
  const shown = getShown();
  const isEnlarged = state.currentPanelItems.zoomedPanel === index; // also while it waits for its camera
  if (!(shown || isEnlarged) || state.modes.main === mode.configuration) return;
  if (target.closest('.thumbnailOsdContainer')) return;
  const item = shown?.item();
  const found = shown?.itemAt?.(target);
  if (found === 'trigger') return;
  if (found instanceof Camera && item instanceof RecorderMap) visits.open(found, item);
  else if (found) publish('attachItemPanel', index, found);
  else if (item instanceof ThumbnailSearchInfo) publish('thumbnailPlay', item);
  else if (!visits.goBack(item)) publish('zoomPanel', index);
}

const takeUp = ({ node, index, canvas, getShown }: Handled): Load => ({
  element: node,
  cargo: { kind: 'panel', from: index, item: getShown()?.item() },
  // A copy of a canvas is empty.
  createImage: () => copyPicture(canvas),
});

/** Large enough to be recognized, and small enough to see where it goes. */
const IMAGE_WIDTH = 200;

function copyPicture(canvas: HTMLCanvasElement): HTMLElement {
  const copy = document.createElement('canvas');
  copy.width = IMAGE_WIDTH;
  copy.height = Math.round((IMAGE_WIDTH * canvas.height) / Math.max(1, canvas.width));
  if (canvas.width > 0) copy.getContext('2d')?.drawImage(canvas, 0, 0, copy.width, copy.height);
  copy.style.opacity = '0.6';
  return copy;
}
