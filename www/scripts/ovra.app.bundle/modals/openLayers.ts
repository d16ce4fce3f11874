import { listenToBackButton } from '../host/backButton';

type Layer = { requestClose: () => void };

/** What lies open above the page: dialogs, messages and menus, the topmost last. */
const layers = new Set<Layer>();
let askApplication: (() => boolean) | undefined;
let stopListening: (() => void) | undefined;

/** Whether the phone's back button belongs to something above the page. */
export const isLayerOpen = (): boolean => layers.size > 0;

/** Counts a layer as open until the returned function is called. The back button and Escape close the topmost. */
export function openLayer(requestClose: () => void): () => void {
  const layer = { requestClose };
  if (!isLayerOpen()) document.addEventListener('keydown', onKeyDown);
  layers.add(layer);
  updateListener();

  return () => {
    layers.delete(layer);
    updateListener();
    if (!isLayerOpen()) document.removeEventListener('keydown', onKeyDown);
  };
}

/**
 * Offers every press of the back button to the application first, until the returned function is called. `onPress`
 * says whether it has used the press; if not, the topmost layer gets it.
 */
export function claimBackButton(onPress: () => boolean): () => void {
  askApplication = onPress;
  updateListener();

  return () => {
    askApplication = undefined;
    updateListener();
  };
}

/** One listener for all, so that one press does one thing, whoever has come first. */
function updateListener(): void {
  if (askApplication || isLayerOpen()) {
    stopListening ??= listenToBackButton(onBackButton);
  } else {
    stopListening?.();
    stopListening = undefined;
  }
}

function onBackButton(): void {
  if (!askApplication?.()) closeTopmost();
}

function onKeyDown(event: KeyboardEvent): void {
  // While a word is being composed, Escape belongs to the keyboard.
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
  event.preventDefault();
  closeTopmost();
}

const closeTopmost = () => [...layers].at(-1)?.requestClose();
