import { publish } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { type Mode, mode } from '../core/types';
import { state } from '../state/state';

/**
 * The name of each window that was opened for a replay, by which the page there knows it. Some browsers say after a reload that
 * such a window has a menu bar, as if it were any other.
 */
export const REPLAY_WINDOW = 'replay';

/** All in pixels. A picture of 4:3 fills the window's width, and the frame rate has room below it. */
const VIDEO_PANEL_HEIGHT = 480;
const VIDEO_PANEL_WIDTH_LIVE = 640;
/** The search bar's buttons, times and timeline need more. */
const VIDEO_PANEL_WIDTH_SEARCH = 800;
/** As the search bar begins in a window of that width. It can't be measured here: live mode has none. */
const SEARCH_BAR_HEIGHT = 240;
/** What a browser puts above the page of such a window: its title, and the address. */
const TITLEBAR_HEIGHT = 68;
/** The client's tool bar, which a replay does without. */
const TOOLBAR_HEIGHT = 48;
/** Between the window and the panel whose camera it replays. */
const PANEL_LEFT_OFFSET = 16;
/** Frames of windows that don't fill the screen. */
const PANEL_TOP_OFFSET = 8;

/** The features of the window for a replay: beside the panel that it replays, or else in the middle of the screen. */
export function describeReplayWindow(wanted: Mode, panel?: PanelIndex): string {
  const isSearch = wanted === mode.search;
  const searchBar = isSearch ? SEARCH_BAR_HEIGHT : 0;
  const height = VIDEO_PANEL_HEIGHT + TITLEBAR_HEIGHT - TOOLBAR_HEIGHT + searchBar;
  const width = isSearch ? VIDEO_PANEL_WIDTH_SEARCH : VIDEO_PANEL_WIDTH_LIVE;
  const { top, left } = getQuickReplayPosition(panel, width, height);
  return `width=${width},height=${height},top=${Math.round(top)},left=${Math.round(left)}`;
}

function getQuickReplayPosition(panel: PanelIndex | undefined, width: number, height: number) {
  const place = state.currentPanelItems.dimensions[Number(panel)];
  if (!place) {
    return { top: screen.height / 2 - height / 2, left: leftOfScreen() + screen.width / 2 - width / 2 };
  }
  const { screenX, screenY, outerHeight, outerWidth } = window;
  const area = document.getElementById('Right')?.offsetHeight ?? 0;
  const container = document.querySelector('.panelContainer')?.getBoundingClientRect().left ?? 0;
  const panelLeft = screenX + container + place.left;

  let top = screenY + (outerHeight - area) + place.top;
  if (screen.height - screenY - top < height) top -= place.top / 2;
  if (screen.availHeight !== outerHeight) top -= PANEL_TOP_OFFSET;
  if (panelLeft < width) return { top, left: panelLeft + place.width + PANEL_LEFT_OFFSET / 2 };
  const isNarrow = screen.availWidth !== outerWidth;
  return { top, left: panelLeft - width - (isNarrow ? 0 : PANEL_LEFT_OFFSET) };
}

/** Of several screens, the one that the page is on. Not all browsers tell. */
const leftOfScreen = (): number =>
  'availLeft' in screen && typeof screen.availLeft === 'number' ? screen.availLeft : window.screenX;

/**
 * Leaves nothing but the video in a window that was opened for a replay, or takes that back where there is none. A tab has everything
 * as it was left.
 */
export function clearReplayWindow(isCleared: boolean): void {
  if (window.name !== REPLAY_WINDOW) return;
  document.getElementById('Toolbar')?.classList.toggle('quickReplay', isCleared);
  publish('toggleLeftNav', !isCleared, false);
  if (isCleared) publish('quickReplayHashParsed');
}
