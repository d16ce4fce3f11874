import { createRef, type ReactNode } from 'react';
import { expect } from 'vitest';
import { readFrameNumber } from '../../../demo/frameNumbers';
import { photograph } from '../../../test/browser/photograph';
import {
  type Frame,
  type FrameClock,
  PLAYBACK_ENGINES,
  type PlaybackState,
  Player,
  type PlayerProps,
  RendererContextWrapper,
  type RendererContextWrapperProps,
  type Source,
} from '../index';

/** A frame as it was handed over; the number is read from its pixels. */
export type SeenFrame = {
  number: number;
  time: number;
  clock: FrameClock;
  width: number;
  height: number;
  seenAt: number;
};

/** Sits in front of one player and notes what it shows and says. */
export class Viewer {
  readonly frames: SeenFrame[] = [];
  readonly states: PlaybackState[] = [];
  /** What the player handed over first, kept as an application may keep it. */
  kept: Frame | undefined;
  readonly #panel = createRef<HTMLDivElement>();

  get state(): PlaybackState | undefined {
    return this.states.at(-1);
  }

  get frame(): SeenFrame | undefined {
    return this.frames.at(-1);
  }

  /** The player, in a panel of 320 × 180. Its callbacks are new ones every time. */
  panel(
    sources: readonly Source[] | undefined,
    props: PlayerProps = {},
    size = { width: 320, height: 180 },
  ): ReactNode {
    return (
      <div ref={this.#panel} style={size}>
        <Player
          resolutionMultiplier={2}
          onFrame={(frame, time, clock) => this.#see(frame, time, clock)}
          onPlaybackStateChange={(state) => this.states.push(state)}
          {...props}
        >
          {sources}
        </Player>
      </div>
    );
  }

  /** Waits for so many more frames, and gives them. */
  async nextFrames(count = 3): Promise<SeenFrame[]> {
    const before = this.frames.length;
    await expect.poll(() => this.frames.length).toBeGreaterThanOrEqual(before + count);
    return this.frames.slice(before);
  }

  async reaches(state: PlaybackState): Promise<void> {
    await expect.poll(() => this.state).toBe(state);
  }

  photograph(): Promise<ImageData> {
    if (!this.#panel.current) throw new Error('The panel is not on the page.');
    return photograph(this.#panel.current);
  }

  /** Tells at once, which a photograph can't. */
  get hasPicture(): boolean {
    const holders = [...(this.#panel.current?.querySelectorAll('canvas, video') ?? [])];
    const isEmpty = (holder: Element) => holder instanceof HTMLVideoElement && holder.videoWidth === 0;
    return holders.some((holder) => getComputedStyle(holder).opacity === '1' && !isEmpty(holder));
  }

  #see(frame: Frame, time: Date, clock: FrameClock): void {
    const { width, height } = frame;
    this.kept ??= frame;
    this.frames.push({
      number: numberOn(frame),
      time: time.getTime(),
      clock,
      width,
      height,
      seenAt: Date.now(),
    });
  }
}

const reader = new OffscreenCanvas(320, 180).getContext('2d', { willReadFrequently: true });

export function numberOn(frame: Frame): number {
  if (!reader) throw new Error('Pixels cannot be read.');
  const { width, height } = reader.canvas;
  frame.drawOn(reader);
  return readFrameNumber(reader.getImageData(0, 0, width, height));
}

/** Every engine is enabled and the first candidate is chosen, unless told otherwise. */
export const Renderer = (props: Partial<RendererContextWrapperProps>) => (
  <RendererContextWrapper
    playbackEngines={[...PLAYBACK_ENGINES]}
    onSelectSource={([first]) => first}
    {...props}
  />
);
