import type { Server } from '../Server';
import { logFailedPoll, type Polled, polls } from './polls';
import type { Publication, Topic } from './Subscription';
import { topicNameOf } from './topicTable';

/** A topic of a recorder. */
export type RecorderTopic = {
  readonly topic: Topic;
  readonly server: Server;
  /** What fills the placeholders of the topic. */
  readonly ids: readonly unknown[];
};

/** What is known from earlier polls, and kept for later ones. */
export type PollMemory = Omit<Polled, 'rawTopic' | 'server' | 'ids'>;

/** Asks a recorder once for what a topic tells. One that has no answer publishes nothing, and neither has video. */
export async function runPoll(
  { topic, server, ids }: RecorderTopic,
  memory: PollMemory,
  publish: (publication: Publication) => void,
): Promise<void> {
  const rawTopic = topic.rawTopicStr;
  const name = topicNameOf(topic);
  try {
    const poll = polls[name] ?? (await import('./rarePolls')).rarePolls[name];
    await poll?.({ ...memory, rawTopic, server, ids }, (...publication) => publish(publication));
  } catch {
    logFailedPoll(rawTopic);
  }
}
