/**
 * Gives the page `takeBuffering`: how often, and for how many seconds, the video has been buffering again since its first picture.
 * It needs the probe `frames`.
 */
Object.assign(
  window,
  (() => {
    const INTERVAL = 100;
    const { countFrames } = window as unknown as { countFrames(): number };
    let state: 'starting' | 'playing' | 'buffering' = 'starting';
    const seen = { times: 0, seconds: 0 };
    setInterval(() => {
      const isBuffering = document.body?.textContent?.includes('Video is buffering');
      if (state === 'starting' && (isBuffering || countFrames() === 0)) return;
      if (isBuffering) seen.seconds += INTERVAL / 1000;
      if (isBuffering && state === 'playing') seen.times += 1;
      state = isBuffering ? 'buffering' : 'playing';
    }, INTERVAL);
    return { takeBuffering: () => seen };
  })(),
);
