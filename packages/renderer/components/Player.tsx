import { type ReactNode, use, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { findCandidates } from '../engines/candidates';
import type { Frame } from '../Frame';
import type { PlaybackState } from '../PlaybackState';
import { Choice } from '../playback/Choice';
import { Playback } from '../playback/Playback';
import { type ROI, WHOLE_PANEL } from '../ROI';
import type { Source } from '../Source';
import { transformOf, zoomOf } from '../screen/geometry';
import { Screen } from '../screen/Screen';
import { GroupContext, SettingsContext } from './contexts';
import styles from './Player.module.css';
import { useLatest } from './useLatest';

export type PlayerProps = {
  /** The candidates, as the only child. A new list object starts the choice anew, the same one disturbs nothing. */
  children?: readonly Source[] | null;
  /** Pixels drawn for each layout pixel of the panel. */
  resolutionMultiplier?: number;
  roi?: ROI;
  /** Is called for each frame shown. */
  onFrame?: (frame: Frame, time: Date) => void;
  onPlaybackStateChange?: (state: PlaybackState) => void;
  /** What it returns covers the video. */
  renderPlaybackStateOverlay?: (state: PlaybackState) => ReactNode;
};

/** Plays the best of a camera's streams, in the whole box that it stands in. Frames don't pass through React. */
export function Player({
  children: sources,
  resolutionMultiplier = 1,
  roi = WHOLE_PANEL,
  renderPlaybackStateOverlay,
  ...callbacks
}: PlayerProps) {
  const settings = use(SettingsContext);
  if (!settings) throw new Error('A Player needs a RendererContextWrapper around it.');
  const group = use(GroupContext);
  const latest = useLatest(callbacks);
  const [screen, setScreen] = useState<Screen>();
  const [state, setState] = useState<PlaybackState>('noVideo');
  const reported = useRef<PlaybackState>(undefined);
  const attach = useCallback((canvas: HTMLCanvasElement | null) => {
    if (canvas) setScreen((known) => known ?? new Screen(canvas));
  }, []);

  useLayoutEffect(() => {
    if (screen) screen.magnification = { resolutionMultiplier, zoom: zoomOf(roi) };
  }, [screen, resolutionMultiplier, roi]);

  // Ahead of the next effect, so that its stream ends on a screen that knows.
  useLayoutEffect(() => {
    if (!screen) return;
    screen.isGone = false;
    return () => {
      screen.isGone = true;
    };
  }, [screen]);

  useLayoutEffect(() => {
    if (!screen) return;
    const report = (next: PlaybackState) => {
      if (next === reported.current) return;
      reported.current = next;
      setState(next);
      latest.current.onPlaybackStateChange?.(next);
    };
    if (!sources) {
      screen.blank();
      report('noVideo');
      return;
    }
    const playback = new Playback({
      choice: new Choice(
        findCandidates(sources, settings.playbackEngines, group.kind),
        settings.selectSource,
      ),
      group,
      screen,
      onFrame: (time) => latest.current.onFrame?.(screen, new Date(time)),
      onState: (next, candidate) => {
        settings.log(candidate ? `${candidate.source.key} by ${candidate.engineId}: ${next}` : next);
        report(next);
      },
    });
    return () => playback.destroy();
  }, [screen, sources, settings, group, latest]);

  const overlay = renderPlaybackStateOverlay?.(state);
  return (
    <div className={styles.player}>
      <div className={styles.screen} style={{ transform: transformOf(roi) }}>
        <canvas ref={attach} />
      </div>
      {overlay && <div className={styles.overlay}>{overlay}</div>}
    </div>
  );
}
