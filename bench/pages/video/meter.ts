/** Counts the frames that a page shows, in a fixed amount of memory. The benchmark calls what is put on `window`. */

/** How many frames had which delay, in milliseconds; the last place stands for all longer ones. */
const delays = new Uint32Array(10_000);
let onNextFrame: (() => void) | undefined;

/** The moment of the next frame; without one, a moment so late that no figure is kept. */
const nextFrame = () =>
  new Promise<number>((resolve) => {
    onNextFrame = () => resolve(performance.now());
    setTimeout(onNextFrame, delays.length);
  });
const firstFrame = nextFrame();

export function noteFrame(time: number): void {
  onNextFrame?.();
  const delay = Math.min(delays.length - 1, Math.max(0, Date.now() - time));
  delays[delay] = (delays[delay] ?? 0) + 1;
}

/** The frames since the last call. */
function takeFrames(): { frames: number; medianDelay: number } {
  const frames = delays.reduce((sum, count) => sum + count, 0);
  let counted = 0;
  const medianDelay = delays.findIndex((count) => {
    counted += count;
    return counted > frames / 2;
  });
  delays.fill(0);
  return { frames, medianDelay: frames > 0 ? medianDelay : delays.length };
}

async function timeFirstFrame(): Promise<number> {
  return (await firstFrame) - (performance.getEntriesByName('players mounted')[0]?.startTime ?? Number.NaN);
}

/** Lets the benchmark time the page's way to seek. */
export function offerSeek(seek: (time: Date) => void): void {
  const timeSeek = async (time: number) => {
    // Else the painting of the frame before would be counted into this one.
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
    await new Promise((resolve) => requestIdleCallback(resolve));
    const shown = nextFrame();
    const begunAt = performance.now();
    seek(new Date(time));
    return (await shown) - begunAt;
  };
  Object.assign(window, { timeSeek, seek });
}

Object.assign(window, { takeFrames, timeFirstFrame });
