/*
 * Builds responses by hand and runs both readers on them, boiling each outcome down to a word:
 * something found, nothing there, or a rejection. Every row makes its reply afresh for each
 * reader, since the body of a response can be read only once.
 */
import { expect, test } from 'vitest';
import { readJpeg, readPicture } from './readJpeg';

const draw = async (width: number, height: number) => {
  const canvas = new OffscreenCanvas(width, height);
  // Some browsers refuse to encode a canvas that has never had a context.
  canvas.getContext('2d');
  return canvas.convertToBlob({ type: 'image/jpeg' });
};

const answer = (body: BodyInit | null, type = 'image/jpeg', status = 200) =>
  new Response(body, { status, headers: { 'Content-Type': type } });

test.each([
  { what: 'a small dark frame', reply: async () => answer(await draw(64, 48)), file: 'yes', picture: 'yes' },
  { what: 'a picture of one pixel', reply: async () => answer(await draw(1, 1)), file: 'no', picture: 'no' },
  { what: 'an empty picture', reply: async () => answer(''), file: 'no', picture: 'no' },
  { what: 'no content', reply: async () => answer(null, '', 204), file: 'no', picture: 'no' },
  {
    what: 'the page of a log-in',
    reply: async () => answer('<h1>Welcome</h1>', 'text/html'),
    file: 'failure',
    picture: 'failure',
  },
  // Whoever plays it passes over it, and goes on with the next one.
  { what: 'a damaged frame', reply: async () => answer('x'), file: 'yes', picture: 'failure' },
])(
  '$what: there is a file to save: $file, and a picture to draw: $picture',
  async ({ reply, ...expected }) => {
    // A rejection becomes a value here, so that one table can hold all three outcomes.
    const judge = async (reading: Promise<unknown>) =>
      reading.then(
        (found) => (found ? 'yes' : 'no'),
        () => 'failure',
      );
    // The damaged frame passes here: one byte is below SMALLEST_FRAME, but the failed decoding is
    // caught and the file returned.
    expect(await judge(readJpeg(await reply()))).toBe(expected.file);
    expect(await judge(readPicture(await reply()))).toBe(expected.picture);
  },
);
