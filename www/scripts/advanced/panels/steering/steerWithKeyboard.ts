import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { publish } from '../../core/bus';
import { findMeant } from '../../items/findMeant';
import { isView } from '../../items/isView';
import { holdWithKey } from './holdWithKey';
import { isForPanels } from './isForPanels';
import { moveContent, takeHold } from './moving';
import type { PanelContent } from './PanelContent';
import { toggleMapZoom } from './steerMap';

const arrows: Readonly<Record<string, string>> = {
  ArrowUp: ptzDirections.up,
  ArrowDown: ptzDirections.down,
  ArrowLeft: ptzDirections.left,
  ArrowRight: ptzDirections.right,
};
const pageKeys: Readonly<Record<string, string>> = {
  PageUp: ptzDirections.zoomIn,
  PageDown: ptzDirections.zoomOut,
};

/**
 * Lets keys steer what a panel shows: the arrow keys where the panel has the focus, and from anywhere in the page those that
 * zoom the panel that is meant, and switch its digital PTZ.
 */
export function steerWithKeyboard(content: PanelContent, panel: HTMLElement, signal?: AbortSignal): void {
  /** The panel that has the focus keeps the keys from all others. */
  const isMeant = ({ target }: KeyboardEvent) => {
    const focused = target instanceof Element && target.closest('.VideoPanel');
    return focused ? focused === panel : findMeant()?.panel === content.panel;
  };
  const directionOf = (event: KeyboardEvent): string | undefined => {
    const { target, key } = event;
    if (target === panel && key in arrows) return arrows[key];
    return key in pageKeys && isMeant(event) && !isScrolled(event) ? pageKeys[key] : undefined;
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, ctrlKey, altKey, metaKey, repeat } = event;
    if (metaKey || !isForPanels(event)) return;
    if (ctrlKey || altKey) {
      if (key.toLowerCase() === 'z' && !repeat && isMeant(event) && toggleDigitalPtz(content))
        event.preventDefault();
      return;
    }
    const direction = directionOf(event);
    if (!direction || !content.isSteerable) return;
    event.preventDefault();
    if (repeat && content.camera) return; // it moves already
    const hold = takeHold(content);
    void moveContent(content, direction, hold);
    if (hold) holdWithKey(event, hold);
  };
  document.addEventListener('keydown', onKeyDown, { signal });
}

/** Gives whether there was anything to switch. */
function toggleDigitalPtz(content: PanelContent): boolean {
  const { panel, camera, map } = content;
  if (!camera) {
    toggleMapZoom(content);
    return map !== undefined;
  }
  const [kind] = camera.digitalPtzTypes;
  if (!kind) return false;
  if (isView(camera)) publish('destroyPanelDigitalPtz', panel);
  else publish('createPanelDigitalPtz', panel, kind);
  return true;
}

/** Whether the browser scrolls something with the page keys, such as a long list that has the focus. */
function isScrolled({ target }: KeyboardEvent): boolean {
  for (let element = target instanceof Element ? target : null; element; element = element.parentElement) {
    const canScroll = ['auto', 'scroll'].includes(getComputedStyle(element).overflowY);
    if (canScroll && element.scrollHeight > element.clientHeight) return true;
  }
  return false;
}
