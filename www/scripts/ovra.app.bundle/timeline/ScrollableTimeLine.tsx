import { type CSSProperties, useEffect, useRef, useState } from 'react';
import textStyles from '../common/texts.module.css';
import type { Metadata } from '../libs/search/Metadata';
import { MIN_SEARCH_DATE } from '../libs/search/SearchUtils';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import { getListedName } from '../stores/aggregators/listedItems';
import SearchStore from '../stores/SearchStore';
import { getItemId } from '../types/SearchItem';
import styles from './ScrollableTimeLine.module.css';
import { SearchDatePicker } from './SearchDatePicker';
import { TimeStrip } from './TimeStrip';
import { useStripGestures, useStripWheel } from './useStripGestures';

export type ScrollableTimeLineProps = {
  metadata: Metadata;
  /** Called when the user takes over. */
  clearTimer?: () => void;
};

/**
 * The strip on which the user sees when something was recorded, and drags to it. The time in its middle is the one that
 * the panels show.
 */
export function ScrollableTimeLine({ metadata, clearTimer }: ScrollableTimeLineProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const strip = useRef<TimeStrip>(undefined);
  const askedAt = useStores(() => SearchStore.getAskedAt()?.getTime());
  const [latest, setLatest] = useState(askedAt ?? Date.now); // stays while the strip leaves with its search
  if (askedAt && askedAt !== latest) setLatest(askedAt);
  const isLandscape = useStores(() => ApplicationStore.isLandscape());
  const { items } = metadata;
  const names = useStores(() => items.map(({ source }) => getListedName(source)));

  useEffect(() => {
    if (!canvas.current) return;
    const created = new TimeStrip(canvas.current);
    strip.current = created;
    return () => created.destroy();
  }, []);
  useEffect(() => strip.current?.show(metadata, latest), [metadata, latest]);
  useStripWheel(canvas, strip);
  const gestures = useStripGestures(strip, clearTimer);

  return (
    <div className={styles.column}>
      <SearchDatePicker />
      <div
        className={styles.strip}
        style={{ '--rows': items.length } as CSSProperties}
        data-landscape={isLandscape || undefined}
      >
        <canvas
          {...gestures}
          ref={canvas}
          className={styles.canvas}
          data-swiped // by which the page leaves its swipes alone
          role="slider"
          tabIndex={0}
          aria-label={KZ._('Timeline')}
          aria-valuemin={MIN_SEARCH_DATE.getTime()}
          aria-valuemax={latest}
          aria-valuenow={latest} // until the strip tells the time
        />
        <ul className={styles.names} aria-hidden="true">
          {items.map(({ source }, index) => (
            <li key={getItemId(source)}>
              <span className={textStyles.oneLine}>{names[index]}</span>
            </li>
          ))}
        </ul>
      </div>
    </div>
  );
}
