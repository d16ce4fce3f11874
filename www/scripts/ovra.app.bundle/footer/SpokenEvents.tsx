import { uniqBy } from 'es-toolkit';
import textStyles from '../common/texts.module.css';
import { useStores } from '../libs/useStores';
import { getSourceNameForLink, getSourceString } from '../stores/aggregators/EventMonitorUtils';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import { useSettled } from './useSettled';

/** Milliseconds for which an event has to stay before a screen reader speaks of it: of a storm it tells the last one. */
const SETTLING_TIME = 1500;

/** Milliseconds after which it hears of the latest event all the same, while a storm goes on. */
const LONGEST_SILENCE = 10_000;

/** For screen readers: what is shown or heard of events, and the latest one, of which there may be nothing to see. */
export function SpokenEvents() {
  const spoken = useSettled(useStores(describeEvents), SETTLING_TIME, LONGEST_SILENCE);
  return spoken.map(({ key, text }) => (
    // The same words once more are news, too.
    <span key={key} className={textStyles.spoken}>
      {text}
    </span>
  ));
}

function describeEvents() {
  const events = [
    EventMonitoringStore.getShownEvent('picture'),
    EventMonitoringStore.getShownEvent('sound'),
    EventMonitoringStore.getLatestEvent(),
  ];
  const described = events.flatMap((event) => {
    if (!event) return [];
    const source = event.eventLink?.source ?? null;
    const text = getSourceString(source, getSourceNameForLink(source, event.sourceId));
    return { key: `${EventMonitoringStore.findOccurrence(event)?.happenedBy} ${text}`, text };
  });
  return uniqBy(described, ({ key }) => key);
}
