import type { pubSubTopic } from '../head/channelTypes';
import type { Topic } from './Subscription';

/** What belongs to some topics, by their names in `pubSubTopic`. */
export type TopicTable<Value> = Partial<Record<keyof typeof pubSubTopic, Value>>;

/** The text of a topic is its name, and ".{0}" where it has an id. */
export const topicNameOf = ({ rawTopicStr }: Topic): string => rawTopicStr.replace('.{0}', '');
