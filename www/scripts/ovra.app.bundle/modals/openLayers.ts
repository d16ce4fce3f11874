import { listenToBackButton } from '../host/backButton';

type Layer = { requestClose: () => void };

/** What lies open above the page: dialogs, messages and menus, the topmost last. */
const layers = new Set<Layer>();

/**
 * Whether the phone's back button belongs to something above the page. The application's own handling of the button
 * listens before any layer does, so the layer that a press is about to close still counts.
 */
export const isLayerOpen = (): boolean => layers.size > 0;

/**
 * Counts a layer as open until the returned function is called. The back button asks every open layer to close, the
 * Escape key only the topmost.
 */
export function openLayer(requestClose: () => void): () => void {
  const layer = { requestClose };
  if (!isLayerOpen()) document.addEventListener('keydown', closeTopmost);
  layers.add(layer);
  const stopListening = listenToBackButton(requestClose);

  return () => {
    stopListening();
    layers.delete(layer);
    if (!isLayerOpen()) document.removeEventListener('keydown', closeTopmost);
  };
}

function closeTopmost(event: KeyboardEvent): void {
  // While a word is being composed, Escape belongs to the keyboard.
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
  event.preventDefault();
  [...layers].at(-1)?.requestClose();
}
