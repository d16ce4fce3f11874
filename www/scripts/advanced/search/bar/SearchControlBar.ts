import { publish, subscribe } from '../../core/bus';
import { elementOf, type Place } from '../../core/elements';
import { type PlayState, playState } from '../../core/types';
import { state } from '../../state/state';

/** Hundredths of the normal speed. */
const NORMAL = 100;

type ButtonName =
  'pause' | 'reverse' | 'reverseFast' | 'reverseStep' | 'forward' | 'forwardFast' | 'forwardStep';

/** The buttons that play a search in both directions. One of them at most shows what is going on. */
export class SearchControlBar {
  readonly #buttons: ReadonlyMap<ButtonName, HTMLElement>;
  #speed = 0;

  constructor(config: Record<ButtonName, Place>) {
    const buttons = Object.entries(config) as [ButtonName, Place][];
    this.#buttons = new Map(buttons.map(([name, place]) => [name, elementOf(place)]));
    this.#onClick('pause', () => publish('changePlayState', playState.pause));
    this.#onClick('reverse', () => this.#play(-NORMAL, 'slowDownSearch'));
    this.#onClick('reverseFast', () => this.#play(-NORMAL, 'speedUpSearch'));
    this.#onClick('forward', () => this.#play(NORMAL, 'slowDownSearch'));
    this.#onClick('forwardFast', () => this.#play(NORMAL, 'speedUpSearch'));
    this.#onClick('reverseStep', () => publish('stepSearch', '-1'));
    this.#onClick('forwardStep', () => publish('stepSearch', '+1'));

    subscribe('searchSpeedChanged', (speed) => {
      this.#speed = speed;
      if (speed !== 0) this.#mark(buttonFor(speed));
    });
    const follow = (changed: PlayState) => this.#mark(changed === playState.play ? 'forward' : 'pause');
    subscribe('playStateChange', follow);
    follow(state.playState);
  }

  #onClick(name: ButtonName, act: () => void): void {
    this.#buttons.get(name)?.addEventListener('click', () => {
      if (name !== 'pause') this.#mark(name);
      act();
    });
  }

  /** @param change what happens to the speed of a search that runs in this direction already */
  #play(speed: number, change: 'speedUpSearch' | 'slowDownSearch'): void {
    const isRunning = Math.sign(this.#speed) === Math.sign(speed);
    publish('changePlayState', playState.play);
    if (isRunning) publish(change);
    else publish('changeSearchSpeed', speed);
  }

  #mark(marked: ButtonName): void {
    for (const [name, button] of this.#buttons) {
      button.classList.toggle('selected', name === marked);
      button.ariaPressed = `${name === marked}`;
    }
  }
}

function buttonFor(speed: number): ButtonName {
  if (speed < 0) return speed < -NORMAL ? 'reverseFast' : 'reverse';
  return speed > NORMAL ? 'forwardFast' : 'forward';
}
