import type { Group } from '../groups/Group';
import type { Source } from '../Source';
import type { Screen } from '../screen/Screen';
import { frameIntervalOf } from '../timing/sourceTimes';

/** What a player has shown last, be it that nothing is recorded, and whether a stopped recording may leave it at that. */
export class LastShown {
  readonly #group: Group;
  readonly #screen: Pick<Screen, 'getWantedSize' | 'width'>;
  #shown: { position: number | undefined; time: number } | undefined;
  #isOutdated = false;
  /** For how wide a picture a stopped recording has asked last. */
  #askedWidth = 0;

  constructor(group: Group, screen: Pick<Screen, 'getWantedSize' | 'width'>) {
    this.#group = group;
    this.#screen = screen;
  }

  /** Nothing was shown yet, not even that nothing is recorded. */
  get isEmpty(): boolean {
    return this.#shown === undefined;
  }

  /** What is shown while the group stands is the right thing, however far apart the frames are. */
  note(time: number): void {
    const { position, speed } = this.#group;
    this.#shown = { position, time: speed === 0 ? this.#group.now() : time };
  }

  /** The recording has something else to show of the same time. */
  outdate(): void {
    this.#isOutdated = true;
  }

  forget(): void {
    this.#shown = undefined;
  }

  noteRequest(source: Source): void {
    this.#isOutdated = false;
    this.#askedWidth = this.#group.speed === 0 ? this.#getWantedWidth(source) : 0;
  }

  /** Whether a stopped recording has to fetch the frame at which it stands. */
  isStale(source: Source): boolean {
    const shown = this.#shown;
    return (
      this.#isOutdated ||
      !shown ||
      shown.position !== this.#group.position ||
      Math.abs(this.#group.now() - shown.time) >= frameIntervalOf(source) - 1 ||
      // It was made for a smaller panel, or before somebody has zoomed in. Each size is asked for once.
      this.#getWantedWidth(source) > Math.max(this.#screen.width, this.#askedWidth)
    );
  }

  #getWantedWidth(source: Source): number {
    return this.#screen.getWantedSize(source)?.width ?? 0;
  }
}
