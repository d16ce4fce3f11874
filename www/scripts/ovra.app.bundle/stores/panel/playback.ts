import type { PanelPlaybackState, PanelSpeed } from '../../actions/PanelActions';
import { changeGroup, getGroup, type PanelState } from './PanelState';

/* How the panels play. Seeks steer a player, so they lie in the store itself. */

export const setSpeed = (state: PanelState, { id, speed }: PanelSpeed): PanelState =>
  changeGroup(state, id, { playbackSpeed: speed });

export function noteState(state: PanelState, { id, slot, playbackState }: PanelPlaybackState): PanelState {
  const { playbackStates } = getGroup(state, id);
  if (playbackStates[slot] === playbackState) return state;
  return changeGroup(state, id, { playbackStates: { ...playbackStates, [slot]: playbackState } });
}
