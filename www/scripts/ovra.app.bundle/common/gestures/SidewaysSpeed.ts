/** Milliseconds after its last movement from which a finger rests, and throws nothing. */
const REST = 32;

/** How fast a finger or the mouse goes sideways, in pixels per millisecond, negative to the left. */
export class SidewaysSpeed {
  #last: PointerEvent;
  #speed = 0;

  constructor(down: PointerEvent) {
    this.#last = down;
  }

  note(move: PointerEvent): void {
    const duration = move.timeStamp - this.#last.timeStamp;
    if (duration > 0) this.#speed = (move.clientX - this.#last.clientX) / duration;
    this.#last = move;
  }

  /** The speed with which it is let go. */
  getLast(up: PointerEvent): number {
    return up.timeStamp - this.#last.timeStamp > REST ? 0 : this.#speed;
  }
}
