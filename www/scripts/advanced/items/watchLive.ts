import { subscribe } from '../core/bus';
import { mode } from '../core/types';
import { state } from '../state/state';

/**
 * Makes what tells whether the panels speak of live mode. While the mode changes, they tell of what they showed in the other one,
 * and of what they bring back.
 */
export function watchLive(): () => boolean {
  let shown = state.modes.main;
  subscribe('modeChange', (changed) => {
    shown = changed; // the panels have heard of it before
  });
  return () => shown === mode.live && state.modes.main === mode.live;
}
