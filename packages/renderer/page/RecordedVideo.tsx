/*
 * Plays a range of recorded video in a grid, with buttons for single frames, a speed and a time
 * slider. A recording is opened first; its lists feed the grid, and its `legacySearch` decides
 * which group steers the players. The group reports the time back through `onTimeUpdate`, which
 * moves the slider and the clock.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { LegacySearchPlayerGroup } from '../components/LegacySearchPlayerGroup';
import {
  type LegacySearchPlayerGroupHandle,
  PlayerGroup,
  type PlayerGroupHandle,
  type SearchSourceRange,
} from '../index';
import { clockText } from './clockText';
import type { Site } from './findCameras';
import { Grid } from './Grid';
import { openRecording, type Recording } from './openRecording';
import styles from './Page.module.css';
import { probe } from './probe';
import type { Options } from './readOptions';

type RecordedVideoProps = { options: Options; range: SearchSourceRange; site: Site };

const SPEEDS = [0.5, 1, 2, 4, 8];

export function RecordedVideo({ options: { panels, kind }, range, site }: RecordedVideoProps) {
  const [isPlaying, setPlaying] = useState(true);
  const [speed, setSpeed] = useState(1);
  const [time, setTime] = useState(range.start);
  /** Where the recorder's search begins: an older web service needs a new one for every seek. */
  const [start, setStart] = useState(range.start);
  // Undefined until the first search is open, and an error if the latest one failed.
  const [recording, setRecording] = useState<Recording | Error>();
  // At most one of these two refs is filled, by the group that is mounted. `seek` and `steer` tell
  // the cases apart by that.
  const group = useRef<PlayerGroupHandle>(null);
  const legacyGroup = useRef<LegacySearchPlayerGroupHandle>(null);

  useEffect(() => {
    // Cleared once the inputs change or the component goes. A recording that arrives after that is
    // closed at once, since nothing else would hold it, and a late error is ignored.
    let isWanted = true;
    openRecording(site, kind, { start, end: range.end }).then(
      (opened) => (isWanted ? setRecording(opened) : opened.close()),
      (error: Error) => isWanted && setRecording(error),
    );
    return () => {
      isWanted = false;
    };
  }, [site, kind, start, range]);
  // A search stays open until the next one has taken its place.
  useEffect(() => (recording instanceof Error ? undefined : recording?.close), [recording]);

  // A `PlayerGroup` seeks by itself. Otherwise the start moves and the effect above opens a new
  // search: in a range from 10:00 to 10:15, a seek to 10:05 searches 10:05 to 10:15, while the
  // slider keeps its full span.
  const seek = (to: Date) => (group.current ? group.current.seekToTime(to) : setStart(to));
  useEffect(() => {
    probe.seek = seek;
  });

  // The time changes often, the panels don't.
  const lists = recording instanceof Error ? undefined : recording?.lists;
  // `setTime` renders this component again and again; the same element lets React skip the grid.
  const grid = useMemo(
    () => <Grid panels={panels} cameras={site.cameras} lists={lists} />,
    [panels, site, lists],
  );

  // Must stay below the hooks, which have to run in the same order on every render.
  if (recording instanceof Error) return <p className={styles.message}>{recording.message}</p>;
  // Pausing is a speed of 0, so the chosen speed survives until Play.
  const playback = { start, end: range.end, speed: isPlaying ? speed : 0, onTimeUpdate: setTime };
  const steer = () => group.current ?? legacyGroup.current;
  return (
    <>
      {recording?.legacySearch ? (
        <LegacySearchPlayerGroup ref={legacyGroup} {...playback} {...recording.legacySearch}>
          {grid}
        </LegacySearchPlayerGroup>
      ) : (
        <PlayerGroup ref={group} {...playback}>
          {grid}
        </PlayerGroup>
      )}
      <footer className={styles.controls}>
        <button type="button" aria-label="One frame back" onClick={() => steer()?.stepBackward()}>
          − 1
        </button>
        <button type="button" onClick={() => setPlaying(!isPlaying)}>
          {isPlaying ? 'Pause' : 'Play'}
        </button>
        <button type="button" aria-label="One frame on" onClick={() => steer()?.stepForward()}>
          + 1
        </button>
        <select aria-label="Speed" value={speed} onChange={({ target }) => setSpeed(Number(target.value))}>
          {SPEEDS.map((value) => (
            <option key={value} value={value}>{`${value} ×`}</option>
          ))}
        </select>
        <input
          type="range"
          aria-label="Playback time"
          min={range.start.getTime()}
          max={range.end.getTime() - 1000}
          step={1000}
          value={time.getTime()}
          onChange={({ target }) => seek(new Date(target.valueAsNumber))}
        />
        <time>{clockText(time.getTime())}</time>
      </footer>
    </>
  );
}
