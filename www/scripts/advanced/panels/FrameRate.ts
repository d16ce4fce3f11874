import { subscribe } from '../core/bus';
import { type ContainerConfig, elementOf, type Place } from '../core/elements';
import { _ } from '../core/texts';
import { mode } from '../core/types';
import { state } from '../state/state';

/** The seconds over which the rate is taken. */
const SPAN = 5;

/** Says how many pictures a second the panels show together, at the foot of the panel area. */
export class FrameRate {
  readonly #container: HTMLElement;
  readonly #text: HTMLElement;
  /** The oldest first; the last one grows. */
  readonly #frameCounts: number[] = Array(SPAN).fill(0);
  #newest = 0;
  #searchBarHeight = 0;

  constructor({ container, frameRateNode }: ContainerConfig & { frameRateNode?: Place }) {
    this.#container = elementOf(container);
    this.#text = elementOf(frameRateNode);
    subscribe('frameLoaded', () => {
      this.#newest += 1;
    });
    subscribe('refreshFrameRate', () => this.#refresh());
    subscribe('modeChange', () => this.#place());
    subscribe('searchBarResized', ({ height }) => {
      this.#searchBarHeight = height;
      this.#place();
    });
    this.#refresh();
    this.#place();
    setInterval(() => this.#refresh(), 1000);
  }

  #refresh(): void {
    const counts = this.#frameCounts;
    counts.shift();
    counts.push(this.#newest);
    this.#newest = 0;
    const sum = counts.reduce((one, other) => one + other, 0);
    this.#text.textContent = `${(sum / SPAN).toFixed(2)} ${_('fps')}`;
  }

  /** Above the search bar, where there is one. */
  #place(): void {
    const { main } = state.modes;
    this.#container.style.bottom = main === mode.search ? `${this.#searchBarHeight}px` : '0';
  }
}
