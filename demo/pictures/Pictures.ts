import { availableParallelism } from 'node:os';
import { frameNumberAt } from '../frameNumbers';
import { frameAt, timeOfFrame } from '../frameTimes';
import { momentOf } from './moment';
import type { Picture, Sight } from './Picture';
import { Studio } from './Studio';
import { type SceneName, scenes } from './scenes';

/** At most so many threads draw, and never more than a quarter of the processor: browsers play the pictures. */
const THREADS = Math.max(1, Math.min(3, Math.floor(availableParallelism() / 4)));

/** Pictures that are kept for others who ask for the same: enough for half a second of a dozen cameras. */
const KEPT = 100;

/** Milliseconds after a failure until the next picture is tried. */
const RETRY = 1000;

const SCENES = Object.keys(scenes);

export type StillOptions = Omit<Picture, 'time' | 'number' | 'sight'> & {
  /** Left out for the picture of now. */
  readonly time?: number;
  /** Frames a second of a numbered camera: the picture is its newest frame, and carries that frame's number. */
  readonly numberedRate?: number;
  /** What the camera shows at a time, if it can be steered: pictures that are watched follow it. */
  readonly sightAt?: (time: number) => Sight | undefined;
};

export type WatchOptions = Omit<StillOptions, 'time'> & {
  /** Pictures a second. There are fewer when drawing or sending them takes longer. */
  readonly frameRate: number;
  /** Where a recording begins to play; left out for live pictures. */
  readonly from?: number;
  /** Of a recording: 1 as it happened, negative backwards. */
  readonly speed?: number;
};

export type Frame = { readonly jpeg: Buffer; readonly time: number };

function pictureOf({ time = Date.now(), numberedRate, sightAt, ...options }: StillOptions): Picture {
  const picture = { ...options, sight: sightAt?.(time) };
  if (numberedRate === undefined) return { ...picture, time: momentOf(options.scene, time) };
  const taken = timeOfFrame(frameAt(time, numberedRate), numberedRate);
  return { ...picture, time: momentOf(options.scene, taken), number: frameNumberAt(taken, numberedRate) };
}

/** Draws what cameras see and have recorded. */
export class Pictures {
  readonly #studios = Array.from({ length: THREADS }, () => new Studio());
  /** The least lately used first. */
  readonly #kept = new Map<string, Promise<Buffer>>();
  readonly #watches = new Set<() => void>();

  /** What a camera shows, as a JPEG. */
  still(options: StillOptions): Promise<Buffer> {
    return this.draw(pictureOf(options));
  }

  draw(picture: Picture): Promise<Buffer> {
    const key = JSON.stringify(picture);
    const jpeg = this.#kept.get(key) ?? this.#studioOf(picture.scene).draw(picture);
    this.#kept.delete(key);
    this.#kept.set(key, jpeg);
    jpeg.catch(() => this.#kept.delete(key));
    for (const [oldest] of this.#kept) {
      if (this.#kept.size <= KEPT) break;
      this.#kept.delete(oldest);
    }
    return jpeg;
  }

  /**
   * Gives moving pictures until the returned function is called. The next one is drawn only when `onFrame`
   * is done with the last: who takes long gets fewer, never old ones.
   */
  watch(
    { frameRate, from, speed = 1, ...options }: WatchOptions,
    onFrame: (frame: Frame) => void | Promise<void>,
  ): () => void {
    const start = Date.now();
    let count = 0;
    let timer: NodeJS.Timeout | undefined;
    const stop = () => {
      clearTimeout(timer);
      this.#watches.delete(stop);
    };
    const show = async () => {
      const now = Date.now();
      count = Math.max(count + 1, frameAt(now, frameRate));
      // All who watch live pictures count in the same way, so they ask for the same ones and share them.
      const time =
        from === undefined ? timeOfFrame(count, frameRate) : Math.round(from + (now - start) * speed);
      const jpeg = await this.still({ ...options, time }).catch(() => undefined);
      if (jpeg && this.#watches.has(stop)) await onFrame({ jpeg, time });
      if (!this.#watches.has(stop)) return;
      timer = setTimeout(show, jpeg ? timeOfFrame(count + 1, frameRate) - Date.now() : RETRY);
    };
    this.#watches.add(stop);
    void show();
    return stop;
  }

  /** Ends all watches and threads. */
  async close(): Promise<void> {
    for (const stop of this.#watches) stop();
    await Promise.all(this.#studios.map((studio) => studio.close()));
  }

  /** A scene stays with one thread, which then knows it. */
  #studioOf(scene: SceneName): Studio {
    const studio = this.#studios[SCENES.indexOf(scene) % THREADS];
    if (!studio) throw new Error(`There is no scene "${scene}".`);
    return studio;
  }
}
