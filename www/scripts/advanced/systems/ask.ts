import type { Rank } from '@brinmoor/chain/sendInTurn';
import { askAs } from '@brinmoor/chain/wish';
import type { ResponseStatus } from '../../api-v2/ResponseStatus';
import type { Callback } from '../../api-v2/request/call';

let isOver = false;

/**
 * Asks a system for something, and resolves with all that is reported, the status first.
 * @param rank says what goes first when many questions wait
 * @param isWanted is asked when the turn has come: nothing is sent any more, and there is no answer, when it says no
 */
export function ask<Results extends readonly unknown[]>(
  rank: Rank,
  isWanted: () => boolean,
  operate: (callback: Callback<Results>) => void,
): Promise<[status: ResponseStatus, ...results: Partial<Results>] | undefined> {
  return new Promise((resolve) => {
    let isDropped = false;
    const wish = {
      rank,
      isWanted() {
        isDropped = isOver || !isWanted();
        return !isDropped;
      },
    };
    askAs(wish, () =>
      operate((status, ...results) => {
        if (!isOver) resolve(isDropped ? undefined : [status, ...results]);
      }),
    );
  });
}

/** Lets nobody ask any more, or hear an answer, for a page that is about to go: no system comes up again there. */
export function stopAsking(): void {
  isOver = true;
}
