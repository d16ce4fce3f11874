import { isComposing } from '@brinmoor/presses';
import { listenToBackButton } from '../host/backButton';
import { enterLayer, type FocusArea, returnTo } from './focus';

/** From the lowest up. Menus count as dialogs: within a level, what has opened later lies above. */
const LEVELS = ['fullScreen', 'dialog', 'drawer'] as const;

export type LayerLevel = (typeof LEVELS)[number];

/** What the user presses to get one step back. Escape never leaves a page. */
export type BackPress = 'backButton' | 'escape';

type Layer = FocusArea & { level: LayerLevel; requestClose: () => void };

/** What lies open above the page, the topmost last. */
let layers: readonly Layer[] = [];
let askApplication: ((press: BackPress) => boolean) | undefined;
let stopListening: (() => void) | undefined;

/** Whether a dialog, a menu or the drawer lies above the page. Full screen only shows the page alone. */
export const isLayerOpen = (): boolean => layers.some(({ level }) => level !== 'fullScreen');

/** Counts a layer as open until the returned function is called. The back button and Escape close the topmost. */
export function openLayer(layer: Layer): () => void {
  layers = [...layers, layer].toSorted((a, b) => LEVELS.indexOf(a.level) - LEVELS.indexOf(b.level));
  if (layer === layers.at(-1)) enterLayer(layer);
  updateListeners();

  return () => {
    const wasTopmost = layer === layers.at(-1);
    layers = layers.filter((other) => other !== layer);
    if (wasTopmost) returnTo(layers.at(-1));
    updateListeners();
  };
}

/**
 * Offers each press of the back button to the application first, until the returned function is called, and Escape when
 * no layer is open. `onPress` says whether it has used the press; if not, the topmost layer gets it.
 */
export function claimBackButton(onPress: (press: BackPress) => boolean): () => void {
  askApplication = onPress;
  updateListeners();

  return () => {
    askApplication = undefined;
    updateListeners();
  };
}

/** One listener for all, so that one press does one thing, whoever has come first. */
function updateListeners(): void {
  if (askApplication || isLayerOpen()) {
    stopListening ??= listenToBackButton(onBackButton);
  } else {
    stopListening?.();
    stopListening = undefined;
  }
  // On the window, since whatever else the key means, as where a panel is being moved, goes before.
  if (askApplication || layers.length > 0) window.addEventListener('keydown', onKeyDown);
  else window.removeEventListener('keydown', onKeyDown);
}

function onBackButton(): void {
  if (!askApplication?.('backButton')) closeTopmost();
}

function onKeyDown(event: KeyboardEvent): void {
  // While a word is being composed, Escape belongs to the keyboard.
  if (event.key !== 'Escape' || event.defaultPrevented || isComposing(event)) return;
  if (layers.length > 0) {
    event.preventDefault();
    closeTopmost();
  } else if (askApplication?.('escape')) {
    event.preventDefault();
  }
}

const closeTopmost = () => layers.at(-1)?.requestClose();
