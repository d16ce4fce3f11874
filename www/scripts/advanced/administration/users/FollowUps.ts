/** Milliseconds in which a recorder has stored a new account with its group. */
const DELAY = 1000;

type FollowUp = { username: string; groupName: string; timer: number };

/** Sends the group of a new account once more, when the recorder has stored both. A later change makes that needless. */
export class FollowUps {
  #waiting: readonly FollowUp[] = [];

  constructor(ending: AbortSignal) {
    ending.addEventListener('abort', () => {
      for (const { timer } of this.#waiting) clearTimeout(timer);
    });
  }

  plan(username: string, groupName: string, send: () => void): void {
    const timer = window.setTimeout(() => {
      this.#waiting = this.#waiting.filter((other) => other.timer !== timer);
      send();
    }, DELAY);
    this.#waiting = [...this.#waiting, { username, groupName, timer }];
  }

  /** Drops what would undo a change of this account or group, which is on its way. */
  drop(username: string, groupName?: string): void {
    const isOutdated = (followUp: FollowUp) =>
      followUp.username === username || followUp.groupName === groupName;
    for (const followUp of this.#waiting) if (isOutdated(followUp)) clearTimeout(followUp.timer);
    this.#waiting = this.#waiting.filter((followUp) => !isOutdated(followUp));
  }
}
