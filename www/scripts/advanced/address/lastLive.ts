import { publish, subscribe } from '../core/bus';
import { mode } from '../core/types';
import { LIVE_SCREEN, readList, writeList } from '../systems/localStore';
import { isRearranged } from './compareScreens';
import { followNumbers } from './followNumbers';
import { LiveRestore } from './LiveRestore';
import { readAddress } from './readAddress';
import type { LiveScreen, Screen } from './Screen';
import { writeAddress } from './writeAddress';

/** Whichever is missing, or damaged, counts as none. */
function readLastLive(place: 'localStorage' | 'sessionStorage'): LiveScreen | undefined {
  const screen = readAddress(`${readList(LIVE_SCREEN, place)[0]}`);
  return screen?.mode === 'live' ? screen : undefined;
}

/**
 * Keeps the last live screen for the window, and for the next visit if it is the user's own. Whoever only looks at what a colleague has
 * sent them finds their own the next time.
 *
 * @param isArranged whether the user has just arranged it
 * @param isOwn whether it was theirs before. Then it counts for the next visit unless another window has changed that since.
 * @returns whether it is theirs now
 */
export function storeLastLive(screen: Screen, isArranged = false, isOwn = false): boolean {
  if (screen.mode !== 'live' || screen.isQuickReplay) return isOwn;
  const [shown, next] = [readLastLive('sessionStorage'), readLastLive('localStorage')];
  const list = [writeAddress(screen)];
  writeList(LIVE_SCREEN, list, 'sessionStorage');
  // Whoever goes back as far as the empty start still has their wall the next time.
  const isFollowed = isOwn && screen.items.length > 0 && shown && next && !isRearranged(next, shown);
  if (isArranged || isFollowed) writeList(LIVE_SCREEN, list);
  // Where the next visit has nothing to begin with, they have no other. Both are compared as addresses have them.
  return isOwn || !isRearranged(readLastLive('localStorage'), readLastLive('sessionStorage') ?? screen);
}

/** Has the last live screen come back with live mode, and tells which one that is. No system is connected for it. */
export function awaitLastLive(): LiveScreen | undefined {
  const last = readLastLive('sessionStorage') ?? readLastLive('localStorage');
  if (!last) return undefined;
  const screen = followNumbers(last);
  new LiveRestore(screen).start();
  const ending = new AbortController();
  subscribe(
    'modeChange',
    (changed) => {
      if (changed !== mode.live) return;
      ending.abort();
      queueMicrotask(() => publish('changeSideBar', screen.sidebar)); // the column has yet to change to the mode
    },
    ending.signal,
  );
  return screen;
}
