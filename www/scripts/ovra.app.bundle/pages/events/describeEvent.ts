import { dateTimeText } from '../../libs/UiUtils';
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

/** What a card says. */
export function describeEvent({ event, time }: Pick<ReceivedEvent, 'event' | 'time'>): EventTexts {
  const { eventLink, sourceId } = event;
  const source = eventLink?.source ?? null;
  const targetName = eventLink ? getTargetNameForLink(eventLink, sourceId) : undefined;
  return {
    title: getSourceString(source, getSourceNameForLink(source, sourceId)),
    lines: [
      getTargetString(eventLink?.target?.type, targetName),
      priorityStringForEvent(event),
      dateTimeText(time, true),
    ],
    message: eventLink?.message ?? '',
  };
}
