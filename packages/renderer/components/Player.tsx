import {
  type ReactNode,
  type Ref,
  use,
  useCallback,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { findCandidates, goesOnWith } from '../engines/candidates';
import type { FrameClock } from '../engines/Engine';
import type { Frame } from '../Frame';
import type { PlaybackState } from '../PlaybackState';
import { Choice } from '../playback/Choice';
import { Playback } from '../playback/Playback';
import { type ROI, WHOLE_PANEL } from '../ROI';
import type { Source } from '../Source';
import { type OwnSize, type Size, transformOf, zoomOf } from '../screen/geometry';
import { Screen } from '../screen/Screen';
import { GroupContext, SettingsContext } from './contexts';
import styles from './Player.module.css';
import { useLatest } from './useLatest';

/** All but `refresh` is for pictures that the application has loaded by itself, while `showsStills` is set. */
export type PlayerHandle = {
  /** Has a stopped recording fetch its frame again, as when a digital-PTZ view of it was turned. */
  refresh(): void;
  /** The size in which a camera's picture is worth asking for; none when its own isn't known. */
  getStillSize(camera: OwnSize): Size | undefined;
  /** Draws a picture as one of a stream, and needs it no longer. Without one, nothing is recorded at the time. */
  showStill(time: Date, still?: { picture: ImageBitmap; camera: OwnSize }): void;
  /** Says that the next picture should have come by now. @param missed the time of one that can't be had */
  awaitStill(missed?: Date): void;
};

export type PlayerProps = {
  /**
   * The candidates, as the only child. Another list starts the choice anew, unless some of its live streams are the same, or it
   * only knows more of the same recordings, in `ranges`: what plays is not disturbed then.
   */
  children?: readonly Source[] | null;
  /** Pixels drawn for each layout pixel of the panel. */
  resolutionMultiplier?: number;
  roi?: ROI;
  /** Set while something else lies over the whole player: after a few seconds it asks for nothing, and keeps its last picture. */
  isCovered?: boolean;
  /** Set while the application shows single pictures in place of the player, which then asks for nothing. */
  showsStills?: boolean;
  ref?: Ref<PlayerHandle>;
  /** Is called for each frame shown. */
  onFrame?: (frame: Frame, time: Date, clock: FrameClock) => void;
  /** Is called when the last frame has gone, and the screen is black. */
  onBlank?: () => void;
  onPlaybackStateChange?: (state: PlaybackState) => void;
  /** What it returns covers the video. */
  renderPlaybackStateOverlay?: (state: PlaybackState) => ReactNode;
};

/** Plays the best of a camera's streams, in the whole box that it stands in. Frames don't pass through React. */
export function Player({
  children: sources,
  resolutionMultiplier = 1,
  roi = WHOLE_PANEL,
  isCovered = false,
  showsStills = false,
  ref,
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
  const playback = useRef<Playback>(undefined);
  const [streams, setStreams] = useState(sources);
  if (streams !== sources && !goesOnWith(streams, sources)) setStreams(sources);
  const attach = useCallback((canvas: HTMLCanvasElement | null) => {
    if (canvas) setScreen((known) => known ?? new Screen(canvas));
  }, []);

  useLayoutEffect(() => {
    if (screen) screen.magnification = { resolutionMultiplier, zoom: zoomOf(roi) };
    playback.current?.onResize();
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
    if (!streams) {
      screen.blank();
      report('noVideo');
      return;
    }
    const created = new Playback({
      choice: new Choice(
        findCandidates(streams, settings.playbackEngines, group.kind),
        settings.selectSource,
      ),
      group,
      screen,
      onFrame: (time, clock) => latest.current.onFrame?.(screen, new Date(time), clock),
      onBlank: () => latest.current.onBlank?.(),
      onState: (next, candidate) => {
        settings.log(candidate ? `${candidate.source.key} by ${candidate.engineId}: ${next}` : next);
        report(next);
      },
    });
    playback.current = created;
    return () => {
      playback.current = undefined;
      created.destroy();
    };
  }, [screen, streams, settings, group, latest]);

  useLayoutEffect(() => {
    if (sources) playback.current?.update(findCandidates(sources, settings.playbackEngines, group.kind));
  }, [sources, settings, group]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new playback has to be told.
  useLayoutEffect(() => {
    playback.current?.setCovered(isCovered);
  }, [isCovered, screen, streams, settings, group]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new playback has to be told.
  useLayoutEffect(() => {
    playback.current?.setShowsStills(showsStills);
  }, [showsStills, screen, streams, settings, group]);

  useImperativeHandle(
    ref,
    () => ({
      refresh: () => playback.current?.refresh(),
      getStillSize: (camera) => screen?.getWantedSize(camera),
      showStill: (time, still) => playback.current?.showStill(time.getTime(), still),
      awaitStill: (missed) => playback.current?.awaitStill(missed?.getTime()),
    }),
    [screen],
  );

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
