import type { ItemId } from '../ItemId';
import { questions } from './polls';
import { type PollMemory, type RecorderTopic, runPoll } from './runPoll';
import type { Publication, Topic } from './Subscription';
import { type TopicTable, topicNameOf } from './topicTable';

/**
 * Asks the recorders for what nobody has told while the socket was cut, from one renewal to the next cut. Each is asked for
 * one topic after the other, and none waits for another.
 */
export class MissedNews {
  /** By recorder, the end of what it is asked. */
  readonly #queues = new Map<string, Promise<void>>();
  /** By the topic that a recorder is asked for: what the socket has told of meanwhile, which no answer takes back. */
  readonly #told = new Map<string, Set<string>>();
  #isOver = false;

  /** @param text of the topic, as the socket has it */
  ask(text: string, asked: RecorderTopic, tell: (publication: Publication) => void): void {
    const { id } = asked.server;
    const earlier = this.#queues.get(id) ?? Promise.resolve();
    const asking = earlier.then(() => this.#ask(text, asked, tell));
    this.#queues.set(id, asking);
  }

  /** Hears what the socket tells. */
  note(text: string, topic: Topic, publications: readonly Publication[]): void {
    const told = this.#told.get(text);
    for (const publication of publications) told?.add(subjectOf(topic, publication));
  }

  end(): void {
    this.#isOver = true;
  }

  async #ask(text: string, asked: RecorderTopic, tell: (publication: Publication) => void): Promise<void> {
    if (this.#isOver) return;
    const told = new Set<string>();
    this.#told.set(text, told);
    await runPoll(asked, nothingKnown, (publication) => {
      if (!this.#isOver && !told.has(subjectOf(asked.topic, publication))) tell(publication);
    });
    this.#told.delete(text);
  }
}

const nothingKnown: PollMemory = {
  questions, // each of them anew: an earlier answer would take back what the socket has told since
  baseline: new Map(), // compared with an empty one, everything has changed
  setBaseline() {},
};

type SensorStatus = { deviceId: ItemId; sensorId: ItemId };

/** For the topics that tell of one thing at a time, as a single record. */
const subjects: Readonly<Record<string, (record: never) => string>> = {
  triggers: ({ id }: { id: ItemId }) => `${id}`,
  securityIntegrationSensorStatus: ({ deviceId, sensorId }: SensorStatus) => `${deviceId} ${sensorId}`,
} satisfies TopicTable<(record: never) => string>;

/** What a publication is about: the thing whose id comes first, or all that the topic ever tells. */
function subjectOf(topic: Topic, [first, ...facts]: Publication): string {
  const nameSubject = subjects[topicNameOf(topic)];
  if (nameSubject) return nameSubject(first as never);
  return facts.length > 0 ? `${first}` : '';
}
