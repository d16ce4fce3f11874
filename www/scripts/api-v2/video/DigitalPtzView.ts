import { digitalPtzTypes } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import type { DigitalPtzRectangle } from './DigitalPtzRectangle';
import type { View } from './View';

/** Where a digital-PTZ view begins when it is made: as the panel of a stored view, at a part of the picture, or at a preset. */
export type DigitalPtzStart =
  | { readonly view: View; readonly slotIndex: number }
  | { readonly rectangle: DigitalPtzRectangle }
  | { readonly presetId: ItemId };

/**
 * What a digital-PTZ view is to show. Web services lose their views with each session, and this outlives them: every command that
 * steers the view is noted here, and whoever has it made anew begins there.
 */
export class DigitalPtzView {
  /** How often somebody has said where it is to look. */
  places = 0;
  #commands = 0;
  readonly #underWay = new Set<Promise<void>>();

  /**
   * @param kind one of `digitalPtzTypes`
   * @param start the web service decides where there is none
   */
  constructor(
    readonly kind: string,
    public start?: DigitalPtzStart,
  ) {}

  /** The part of its camera's picture that it shows, as far as anybody knows. A dewarped view shows none. */
  get rectangle(): DigitalPtzRectangle | undefined {
    return this.start && 'rectangle' in this.start ? this.start.rectangle : undefined;
  }

  /**
   * Notes a command, and gives what takes its answer.
   *
   * @param start where it leads. Nobody can say that of a single step, which isn't repeated.
   */
  steer(start?: DigitalPtzStart): (rectangle?: DigitalPtzRectangle) => void {
    this.#commands += 1;
    if (start) {
      this.places += 1;
      this.start = start;
    }
    return this.ask();
  }

  /** Notes a question where the view looks, and gives what takes its answer: that counts until the next command. */
  ask(): (rectangle?: DigitalPtzRectangle) => void {
    const commands = this.#commands;
    let tellAnswered = () => {};
    const answer = new Promise<void>((resolve) => {
      tellAnswered = resolve;
    });
    this.#underWay.add(answer);
    return (rectangle) => {
      const isMeant = commands === this.#commands && this.kind !== digitalPtzTypes.dewarp;
      if (rectangle && isMeant) this.start = { rectangle };
      this.#underWay.delete(answer);
      tellAnswered();
    };
  }

  get isAnswered(): boolean {
    return this.#underWay.size === 0;
  }

  /** Resolves when all is answered that was noted so far. */
  untilAnswered(): Promise<unknown> {
    return Promise.all(this.#underWay);
  }
}
