import { type MouseEvent, useRef, useState } from 'react';
import { type Frame, type PlaybackState, Player, type ROI, ROI_SCALING_MAX, type Source } from '../index';
import { clockText } from './clockText';
import styles from './Grid.module.css';
import { probe } from './probe';

type PanelProps = { name: string | undefined; sources: readonly Source[] | undefined };

const ZOOM = 3;

/** The region around a click that keeps the clicked spot where it is. */
function regionAt({ currentTarget, clientX, clientY }: MouseEvent): ROI {
  const box = currentTarget.getBoundingClientRect();
  const side = Math.round(ROI_SCALING_MAX / ZOOM);
  const place = (part: number) => Math.round(Math.min(1, Math.max(0, part)) * (ROI_SCALING_MAX - side));
  return {
    left: place((clientX - box.left) / box.width),
    top: place((clientY - box.top) / box.height),
    width: side,
    height: side,
  };
}

const showState = (state: PlaybackState) => state !== 'ok' && <span className={styles.state}>{state}</span>;

/** One player with its camera's name and the time of its frame. A click zooms in and out. */
export function Panel({ name, sources }: PanelProps) {
  const [roi, setRoi] = useState<ROI>();
  // Written past React, as the frames are.
  const clock = useRef<HTMLTimeElement>(null);
  const shownSecond = useRef<number>(undefined);
  const onFrame = (_frame: Frame, time: Date) => {
    probe.onFrame?.(time);
    const second = Math.floor(time.getTime() / 1000);
    if (clock.current && second !== shownSecond.current)
      clock.current.textContent = clockText(time.getTime());
    shownSecond.current = second;
  };

  return (
    <button
      type="button"
      data-no-hover
      className={styles.panel}
      onClick={(event) => setRoi(roi ? undefined : regionAt(event))}
    >
      <Player resolutionMultiplier={2} roi={roi} onFrame={onFrame} renderPlaybackStateOverlay={showState}>
        {sources}
      </Player>
      <span className={styles.caption}>
        <span>{name}</span>
        <time ref={clock} />
      </span>
    </button>
  );
}
