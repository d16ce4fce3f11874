import { formatTopic } from './formatTopic';
import type { Questions } from './polls';
import { type RecorderTopic, runPoll } from './runPoll';
import { deliver, type Publication, type Subscription } from './Subscription';

/** Milliseconds between an answer and the next question. */
export const POLL_PERIOD = 3000;

type Loop = { is: 'stopped' } | { is: 'waiting'; timer: ReturnType<typeof setTimeout> } | { is: 'polling' };

/** One topic of a recorder, which is asked for again and again while anybody subscribes to it. */
export class PolledTopic {
  /** In the order of subscribing, each with its own record of the recorder, which may have another session. */
  readonly #subscriptions = new Map<Subscription, RecorderTopic>();
  /** It outlives the subscriptions. */
  #baseline: ReadonlyMap<string, string> | undefined;
  #loop: Loop = { is: 'stopped' };

  constructor(private readonly questions: Questions) {}

  add(subscription: Subscription, asked: RecorderTopic): void {
    this.#subscriptions.set(subscription, asked);
    if (this.#loop.is === 'stopped') this.#wait();
  }

  /** @returns whether the topic had this subscription */
  remove(subscription: Subscription): boolean {
    const isOwn = this.#subscriptions.delete(subscription);
    if (this.#subscriptions.size === 0) this.#stopWaiting();
    return isOwn;
  }

  close(): void {
    for (const subscription of this.#subscriptions.keys()) subscription.isActive = false;
    this.#subscriptions.clear();
    this.#stopWaiting();
  }

  #wait(): void {
    this.#loop = { is: 'waiting', timer: setTimeout(() => void this.#poll(), POLL_PERIOD) };
  }

  #stopWaiting(): void {
    if (this.#loop.is !== 'waiting') return; // a poll after which nobody is left stops by itself
    clearTimeout(this.#loop.timer);
    this.#loop = { is: 'stopped' };
  }

  async #poll(): Promise<void> {
    this.#loop = { is: 'polling' };
    const memory = {
      questions: this.questions,
      baseline: this.#baseline,
      setBaseline: (baseline: ReadonlyMap<string, string>) => {
        this.#baseline = baseline;
      },
    };
    const [asked] = this.#subscriptions.values();
    const publish = (publication: Publication) => {
      for (const subscription of this.#subscriptions.keys()) deliver(subscription, publication);
    };
    if (asked) await runPoll(asked, memory, publish);
    if (this.#subscriptions.size > 0) this.#wait();
    else this.#loop = { is: 'stopped' };
  }
}

/** Names a topic of a recorder, whatever its session: the ids of two web services may be the same. */
export const polledTopicKeyOf = ({ topic, server, ids }: RecorderTopic): string =>
  `${server.service.url()} ${server.id} ${formatTopic(topic, ids)}`;

/** Has one answer serve all topics that need it within a period. */
export function shareAnswers<Owner extends object, Answer>(
  ask: (owner: Owner) => Promise<Answer>,
): (owner: Owner) => Promise<Answer> {
  const answers = new WeakMap<Owner, { askedAt: number; answer: Promise<Answer> }>();
  return (owner) => {
    const known = answers.get(owner);
    const askedAt = performance.now();
    if (known && askedAt - known.askedAt < POLL_PERIOD) return known.answer;
    const answer = ask(owner);
    answers.set(owner, { askedAt, answer });
    return answer;
  };
}
