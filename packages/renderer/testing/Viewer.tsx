import type { ReactNode } from 'react';
import { expect } from 'vitest';
import { readFrameNumber } from '../../../demo/frameNumbers';
import {
  PLAYBACK_ENGINES,
  type PlaybackState,
  Player,
  type PlayerProps,
  RendererContextWrapper,
  type RendererContextWrapperProps,
  type Source,
} from '../index';

/** A frame as it was handed over; the number is read from its pixels. */
export type SeenFrame = { number: number; time: number; width: number; height: number; seenAt: number };

/** Sits in front of one player and notes what it shows and says. */
export class Viewer {
  readonly frames: SeenFrame[] = [];
  readonly states: PlaybackState[] = [];
  canvas: HTMLCanvasElement | undefined;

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
      <div style={size}>
        <Player
          resolutionMultiplier={2}
          onFrame={(canvas, time) => this.#see(canvas, time)}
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
    await expect.poll(() => this.frames.length, { timeout: 20_000 }).toBeGreaterThanOrEqual(before + count);
    return this.frames.slice(before);
  }

  async reaches(state: PlaybackState): Promise<void> {
    await expect.poll(() => this.state, { timeout: 20_000 }).toBe(state);
  }

  #see(canvas: HTMLCanvasElement, time: Date): void {
    const { width, height } = canvas;
    this.canvas = canvas;
    this.frames.push({ number: numberOn(canvas), time: time.getTime(), width, height, seenAt: Date.now() });
  }
}

const reader = new OffscreenCanvas(320, 180).getContext('2d', { willReadFrequently: true });

export function numberOn(canvas: HTMLCanvasElement): number {
  if (!reader) throw new Error('Pixels cannot be read.');
  const { width, height } = reader.canvas;
  reader.drawImage(canvas, 0, 0, width, height);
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
