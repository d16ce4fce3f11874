import { publish, subscribe } from '../core/bus';
import { mode } from '../core/types';
import { LIVE_SCREEN, readList, writeList } from '../systems/localStore';
import { isRearranged } from './compareScreens';
import { followNumbers } from './followNumbers';
import { LiveRestore } from './LiveRestore';
import { readAddress } from './readAddress';
import type { LiveScreen, Screen } from './Screen';
import { writeAddress } from './writeAddress';

/**
 * Keeps the last live screen for the window, and for the next visit if the user has chosen it. Whoever only looks at what a colleague
 * has sent them finds their own the next time.
 */
export function storeLastLive(screen: Screen, isChosen: boolean): void {
  if (screen.mode !== 'live' || screen.isQuickReplay) return;
  const list = [writeAddress(screen)];
  writeList(LIVE_SCREEN, list, 'sessionStorage');
  if (isChosen) writeList(LIVE_SCREEN, list);
}

/** Whether the window has had what the next visit would begin with, and not what the user was only sent. */
export function isLastLiveOwn(): boolean {
  const [shown] = readList(LIVE_SCREEN, 'sessionStorage');
  const [own] = readList(LIVE_SCREEN);
  const [one, other] = [readAddress(`${shown}`), readAddress(`${own}`)];
  return one?.mode === 'live' && other?.mode === 'live' && !isRearranged(one, other);
}

/** Has the last live screen come back with live mode, and tells which one that is. No system is connected for it. */
export function awaitLastLive(): LiveScreen | undefined {
  const [stored] = [...readList(LIVE_SCREEN, 'sessionStorage'), ...readList(LIVE_SCREEN)];
  const last = readAddress(`${stored}`);
  if (last?.mode !== 'live') return undefined;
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
