/*
 * Clicks go out on the bus as requests, and the mark comes back from the bus as the speed that is
 * announced. A click alone therefore marks nothing, and a request that changes no speed leaves the
 * mark where it was. Until a first speed is announced, pause is marked.
 */
import { publish, subscribe } from '../../core/bus';
import { elementOf, type Place } from '../../core/elements';
import { playState } from '../../core/types';

/** Hundredths of the normal speed. */
const NORMAL = 100;

type ButtonName =
  'pause' | 'reverse' | 'reverseFast' | 'reverseStep' | 'forward' | 'forwardFast' | 'forwardStep';

/** The buttons that play a search in both directions. They say what the user wants, and one of them shows what is going on. */
export class SearchControlBar {
  readonly #buttons: ReadonlyMap<ButtonName, HTMLElement>;

  constructor(config: Partial<Record<ButtonName, Place>>) {
    const buttons = Object.entries(config) as [ButtonName, Place][];
    this.#buttons = new Map(buttons.map(([name, place]) => [name, elementOf(place)]));
    this.#onClick('pause', () => publish('changePlayState', playState.pause));
    this.#onClick('reverse', () => publish('slowDownSearch', -1));
    this.#onClick('reverseFast', () => publish('speedUpSearch', -1));
    this.#onClick('forward', () => publish('slowDownSearch', 1));
    this.#onClick('forwardFast', () => publish('speedUpSearch', 1));
    this.#onClick('reverseStep', () => publish('stepSearch', '-1'));
    this.#onClick('forwardStep', () => publish('stepSearch', '+1'));
    subscribe('searchSpeedChanged', (speed) => this.#mark(buttonFor(speed)));
    this.#mark('pause');
  }

  #onClick(name: ButtonName, act: () => void): void {
    this.#buttons.get(name)?.addEventListener('click', act);
  }

  #mark(marked: ButtonName): void {
    for (const [name, button] of this.#buttons) {
      button.classList.toggle('selected', name === marked);
      button.ariaPressed = `${name === marked}`;
    }
  }
}

/**
 * With the normal speed at 100, a speed of -200 gives 'reverseFast', -100 and -50 give 'reverse',
 * 0 gives 'pause', 100 gives 'forward' and 101 gives 'forwardFast'. The step buttons are never
 * returned, so they are never marked.
 */
function buttonFor(speed: number): ButtonName {
  if (speed === 0) return 'pause';
  if (speed < 0) return speed < -NORMAL ? 'reverseFast' : 'reverse';
  return speed > NORMAL ? 'forwardFast' : 'forward';
}
