import type { Server } from '../Server';
import type { Topic } from './Subscription';

/** The text of a topic with its ids: each is a camera, device or soft trigger, or an id itself. */
export function formatTopic({ rawTopicStr, idTypes }: Topic, ids: readonly unknown[]): string {
  return idTypes.reduce(
    (text, _, index) => text.replaceAll(`{${index}}`, () => idTextOf(ids[index])),
    rawTopicStr,
  );
}

const idTextOf = (item: unknown): string =>
  String(item !== null && typeof item === 'object' && 'id' in item ? item.id : item);

/** The same with the session that the subscription belongs to. It is as secret as the session. */
export const sessionTopicOf = (topic: Topic, { sessionId }: Server, ids: readonly unknown[] = []): string =>
  `${ids.length > 0 ? formatTopic(topic, ids) : topic.rawTopicStr}.${sessionId}`;
