import { handOf, listPressed } from '@brinmoor/presses';
import ApplicationActions from '../actions/ApplicationActions';
import { isTextField } from '../common/inputs/softKeyboard';
import { UxConstants } from '../libs/UxConstants';
import { isLayerOpen } from '../modals/openLayers';
import UiStateStore from '../stores/UiStateStore';

/** In pixels, from the left of the window. */
const EDGE = 10;

/** Whether somebody has only pushed the mouse aside. The drawer would take the focus, and end a press. */
const isAtWork = () => isTextField(document.activeElement) || listPressed().length > 0;

function open(): void {
  if (isLayerOpen() || UiStateStore.getFullScreen() || isAtWork()) return;
  ApplicationActions.showNavigationDrawer(true);
}

/**
 * Opens the navigation drawer when a mouse rests on the left edge of the window, until the returned function is called.
 * Nothing lies there for that, so that a click goes to what it is meant for.
 */
export function openDrawerAtEdge(): () => void {
  const listening = new AbortController();
  const options = { capture: true, passive: true, signal: listening.signal };
  let timer: number | undefined;
  let last: PointerEvent | undefined;
  /** A mouse that has pressed or dragged something has come for that. */
  let isBusy = false;

  const stopWaiting = () => clearTimeout(timer);
  const onMove = (event: PointerEvent) => {
    // Browsers also report a resting mouse when the page changes under it.
    if (event.clientX === last?.clientX && event.clientY === last.clientY) return;
    last = event;
    stopWaiting();
    const isAtEdge = event.clientX < EDGE;
    if (!isAtEdge && event.buttons === 0) isBusy = false;
    if (isAtEdge && !isBusy && handOf(event) === 'mouse')
      timer = window.setTimeout(open, UxConstants.timeout.fast);
  };
  const onDown = () => {
    isBusy = true;
    stopWaiting();
  };
  window.addEventListener('pointermove', onMove, options);
  window.addEventListener('pointerdown', onDown, options);
  document.documentElement.addEventListener('pointerleave', stopWaiting, { signal: listening.signal });
  return () => {
    listening.abort();
    stopWaiting();
  };
}
