import { dateTimeText, timeText } from '../../libs/UiUtils';
import {
  getSourceNameForLink,
  getSourceString,
  getTargetNameForLink,
  getTargetString,
  priorityStringForEvent,
} from '../../stores/aggregators/EventMonitorUtils';
import type { ReceivedEvent } from '../../types/Occurrence';

type EventTexts = {
  /** What has raised the event. */
  title: string;
  lines: readonly string[];
  message: string;
};

/** Milliseconds between the first and the last moment at which an event can have happened, for which one of them will do. */
const SHORT = 10_000;

/** When an event has happened. After a dead spot, only its limits are known. */
const describeTime = ({ from, time }: Timed): string =>
  time.getTime() - from.getTime() < SHORT
    ? dateTimeText(time, true)
    : `${dateTimeText(from, true)} – ${timeText(time)}`;

type Timed = Pick<ReceivedEvent, 'from' | 'time'>;

/** What a card says. */
export function describeEvent({ event, ...times }: Timed & Pick<ReceivedEvent, 'event'>): EventTexts {
  const { eventLink, sourceId } = event;
  const source = eventLink?.source ?? null;
  const targetName = eventLink ? getTargetNameForLink(eventLink, sourceId) : undefined;
  return {
    title: getSourceString(source, getSourceNameForLink(source, sourceId)),
    lines: [
      getTargetString(eventLink?.target?.type, targetName),
      priorityStringForEvent(event),
      describeTime(times),
    ],
    message: eventLink?.message ?? '',
  };
}
