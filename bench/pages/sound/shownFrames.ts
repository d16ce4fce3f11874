/**
 * Gives the page `takeFrames`: the number of each frame that its first panel has shown since the last call, and since when,
 * in milliseconds since 1970. Numbered frames carry it as a row of squares (`demo/frameNumbers.ts`).
 */
Object.assign(
  window,
  (() => {
    const BITS = 20;
    const row = new OffscreenCanvas(BITS, 1).getContext('2d', { willReadFrequently: true });
    let frames: { number: number; time: number }[] = [];
    let shown = -1;
    const look = () => {
      requestAnimationFrame(look);
      const picture = document.querySelector<HTMLCanvasElement>('main canvas:not([role])');
      if (!row || !picture?.width) return;
      // Each square becomes a pixel.
      row.drawImage(picture, 0, 0, (picture.width * BITS) / 64, picture.height / 36, 0, 0, BITS, 1);
      const { data } = row.getImageData(0, 0, BITS, 1);
      let number = 0;
      for (let bit = 0; bit < BITS; bit++) number = 2 * number + ((data[4 * bit + 1] ?? 0) > 127 ? 1 : 0);
      if (number === shown) return;
      shown = number;
      frames.push({ number, time: performance.timeOrigin + performance.now() });
    };
    requestAnimationFrame(look);
    const takeFrames = () => {
      const taken = frames;
      frames = [];
      return taken;
    };
    return { takeFrames };
  })(),
);
