import { closeSync, openSync, readSync } from 'node:fs';
import { readFrameNumber, squaresOf } from '../../demo/frameNumbers';
import type { Display } from '../../test/node/engines/display';
import type { Place, Sighting } from './Sighting';

/** Milliseconds; a frame stays on the screen for at least sixteen. */
const LOOK_INTERVAL = 3;

const BYTES_PER_PIXEL = 4;

/**
 * Notes every frame number that comes onto the screen at some places, until it is stopped. It looks from outside the
 * browser: so it costs no player anything, and sees what a user sees, be that a canvas or a video element.
 */
export function watchScreen({ file }: Display, places: readonly Place[]) {
  const screen = openSync(file, 'r');
  const { start, bytesPerLine } = readLayout(screen);
  const watched = places.map((place) => {
    const [square] = squaresOf(0, place);
    const top = Math.floor(place.top + (square?.height ?? 0) / 2);
    const position = start + top * bytesPerLine + place.left * BYTES_PER_PIXEL;
    return { position, line: Buffer.alloc(place.width * BYTES_PER_PIXEL), sightings: [] as Sighting[] };
  });

  const looking = setInterval(() => {
    for (const { position, line, sightings } of watched) {
      readSync(screen, line, { position });
      const number = readFrameNumber({ width: line.length / BYTES_PER_PIXEL, height: 1, data: line });
      if (number === sightings.at(-1)?.number || (number === 0 && isBlack(line))) continue;
      sightings.push({ number, seenAt: Date.now() });
    }
  }, LOOK_INTERVAL);

  return {
    /** For each place; the lists grow. */
    sightings: watched.map(({ sightings }) => sightings),
    stop() {
      clearInterval(looking);
      closeSync(screen);
    },
  };
}

/** The number 0 is all black too, but has a picture beside it. */
const isBlack = (line: Buffer) => line.every((value, index) => index % BYTES_PER_PIXEL !== 1 || value < 32);

/** An XWD file is a head, a table of colours, and the lines of pixels. */
function readLayout(screen: number) {
  const head = Buffer.alloc(100);
  readSync(screen, head, { position: 0 });
  const [headLength, bytesPerLine, colours] = [
    head.readUInt32BE(0),
    head.readUInt32BE(48),
    head.readUInt32BE(76),
  ];
  return { start: headLength + 12 * colours, bytesPerLine };
}
