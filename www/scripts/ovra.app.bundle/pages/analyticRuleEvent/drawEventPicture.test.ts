/*
 * Draws small two-coloured frames through drawEventPicture and reads single pixels back, to tell
 * an enlarged object, a marked one and a plain picture apart. The outline's coordinates run to
 * 10000 whatever the size of the frame.
 */
import { expect, test } from 'vitest';
import { drawEventPicture } from './drawEventPicture';

/** The left half is blue, the right half is white. */
async function createFrame(width = 400, height = 200) {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('There is no canvas.');
  context.fillStyle = 'blue';
  context.fillRect(0, 0, width / 2, height);
  context.fillStyle = 'white';
  context.fillRect(width / 2, 0, width / 2, height);
  return createImageBitmap(canvas);
}

/**
 * Red, green and blue as colourAt joins them. Alpha is cut off, so an untouched, transparent pixel
 * reads as 0,0,0.
 */
const [BLUE, WHITE, RED, ORANGE, NOTHING] = ['0,0,255', '255,255,255', '255,0,0', '215,122,0', '0,0,0'];
/** A tall object in the white half. */
const outline = [
  [7000, 2000],
  [8000, 2000],
  [8000, 8000],
  [7000, 8000],
  [7000, 2000],
] as const;
/**
 * Two points at the same height enclose no area; the canvas is then expected to stay empty.
 */
const line = outline.slice(0, 2);

// The probes are at x 280, 210 and 20. On a width of 400, the outline's left edge is 7000 / 10000
// * 400 = 280, where the mark is. Enlarged, the object of 40 by 120 pixels becomes about 67 by
// 200, which in the middle covers 210 but neither of the others.
test.each([
  { title: 'enlarged', isZoomed: true, box: { outline }, colours: [NOTHING, WHITE, NOTHING] },
  { title: 'marked', isZoomed: false, box: { outline, color: 'red' }, colours: [RED, WHITE, BLUE] },
  { title: 'marked without a colour', isZoomed: false, box: { outline }, colours: [ORANGE, WHITE, BLUE] },
  { title: 'without an area', isZoomed: true, box: { outline: line }, colours: [NOTHING, NOTHING, NOTHING] },
  { title: 'unknown', isZoomed: true, box: undefined, colours: [WHITE, WHITE, BLUE] },
])('the picture of an object that is $title', async ({ isZoomed, box, colours }) => {
  const canvas = document.createElement('canvas');
  canvas.style.color = `rgb(${ORANGE})`;
  // The colour of a mark without its own comes from getComputedStyle, which needs the canvas to be
  // in the document.
  document.body.append(canvas);
  drawEventPicture(canvas, await createFrame(), box, isZoomed);
  const colourAt = (x: number) => canvas.getContext('2d')?.getImageData(x, 100, 1, 1).data.slice(0, 3).join();
  canvas.remove();

  expect([canvas.width, canvas.height]).toEqual([400, 200]);
  expect([280, 210, 20].map(colourAt)).toEqual(colours);
});

test('a picture in which every second line was left out is seen as high as it was taken', async () => {
  const canvas = document.createElement('canvas');
  drawEventPicture(canvas, await createFrame(704, 288), { outline }, true);
  expect([canvas.width, canvas.height]).toEqual([704, 576]);
  const colourAt = (y: number) => canvas.getContext('2d')?.getImageData(352, y, 1, 1).data.slice(0, 3).join();
  // The object spans 115.2 to 460.8 of the 576 lines seen, but 57.6 to 230.4 of the 288 in the
  // frame. Without that conversion, the source would run out at 288 and the lower half of the
  // canvas would stay empty.
  expect([10, 288].map(colourAt)).toEqual([WHITE, WHITE]);
});
