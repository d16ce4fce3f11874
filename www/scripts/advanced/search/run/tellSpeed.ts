import { publish } from '../../core/bus';
import { playState } from '../../core/types';
import { isPlayerShown } from './panels';

/** Has the panels and the buttons show how a search plays, or is about to. */
export function tellSpeed(speed: number): void {
  if (isPlayerShown()) publish('changePlayState', speed === 0 ? playState.pause : playState.play);
  publish('searchSpeedChanged', speed);
}
