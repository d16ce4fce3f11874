import type { Server } from '../Server';
import { askForList } from './polls';
import { type PollMemory, type RecorderTopic, runPoll } from './runPoll';
import type { Publication } from './Subscription';

/**
 * Asks the recorders for what nobody has told while the socket was cut, from one renewal to the next cut. Each is asked for
 * one topic after the other, and none waits for another.
 */
export class MissedNews {
  /** By recorder, the end of what it is asked. */
  readonly #queues = new Map<string, Promise<void>>();
  /** What the socket tells of a topic while its recorder is asked. */
  readonly #newer = new Map<string, Publication[]>();
  #isOver = false;

  /** @param text of the topic, as the socket has it */
  ask(text: string, asked: RecorderTopic, tell: (publication: Publication) => void): void {
    const { id } = asked.server;
    const earlier = this.#queues.get(id) ?? Promise.resolve();
    this.#queues.set(
      id,
      earlier.then(() => this.#ask(text, asked, tell)),
    );
  }

  /** Hears what the socket has told. */
  note(text: string, publications: readonly Publication[]): void {
    this.#newer.get(text)?.push(...publications);
  }

  end(): void {
    this.#isOver = true;
  }

  async #ask(text: string, asked: RecorderTopic, tell: (publication: Publication) => void): Promise<void> {
    if (this.#isOver) return;
    const newer: Publication[] = [];
    this.#newer.set(text, newer);
    const tellInTime = (publication: Publication) => {
      if (!this.#isOver) tell(publication);
    };
    await runPoll(asked, knowNothing(asked.server), tellInTime);
    this.#newer.delete(text);
    // The answer may be older than what the socket has told meanwhile, which so has the last word.
    newer.forEach(tellInTime);
  }
}

const knowNothing = ({ service }: Server): PollMemory => ({
  baseline: new Map(), // compared with an empty one, everything has changed
  setBaseline() {},
  listServers: () => askForList<Server>((callback) => service.getServers(callback)),
  knownDevices: undefined,
  setKnownDevices() {},
});
