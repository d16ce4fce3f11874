/** Tells what its owner does from what the user does meanwhile, since the bus brings both in the same messages. */
export class OwnWork {
  #steps = 0;

  do(step: () => void): void {
    this.#steps += 1;
    try {
      step();
    } finally {
      this.#steps -= 1;
    }
  }

  /** Makes a handler that hears of what others do. */
  byOthers =
    <Args extends readonly unknown[]>(handler: (...args: Args) => void) =>
    (...args: Args): void => {
      if (this.#steps === 0) handler(...args);
    };
}
