import type { Rank } from './Place';

/** How much somebody wants what they ask for. */
export type Wish = {
  /** What goes first when many questions wait; without one, the operation itself says so. */
  rank?: Rank | undefined;
  /** Is asked at each turn: nothing is sent any more when it says no, and the call fails. */
  isWanted?: (() => boolean) | undefined;
};

let present: Wish = {};

export const getWish = (): Wish => present;

/** Has all that is asked while `ask` runs be wanted so. */
export function askAs<Result>(wish: Wish, ask: () => Result): Result {
  const before = present;
  present = wish;
  try {
    return ask();
  } finally {
    present = before;
  }
}
