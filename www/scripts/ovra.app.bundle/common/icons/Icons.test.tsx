/*
 * Checks the icon characters, the font that draws them and the components that show them. The font
 * is compared with the SVG drawings by painting both on equal canvases and counting the values
 * that differ. The components are measured as the browser lays them out, with their real styles.
 */
import { glyphs } from '@brinmoor/icons';
import { expect, test } from 'vitest';
import { render } from '../../../../../test/browser/render';
import { Icon } from './Icon';
import { Icons, unicodeToCharCode } from './Icons';
import { RadioButtonIcon } from './RadioButtonIcon';

test('every icon has a character of its own, but the two that show the same cross', () => {
  const characters = Object.values(Icons);
  // One name fewer than there are icons allows for exactly one shared character, and the next line
  // says whose it is.
  expect(new Set(characters).size).toBe(characters.length - 1);
  expect(Icons.cancel).toBe(Icons.clear);
  expect(characters.filter((character) => !/^\p{Private_Use}$/u.test(character))).toEqual([]);
});

/**
 * Vite puts the source text of each drawing under its path when it builds the tests.
 */
const drawings = import.meta.glob<string>('../../../../icons/*.svg', {
  query: '?raw',
  import: 'default',
  eager: true,
});

/** Draws black on white, in a square of this side. */
const SIDE = 96;
function drawSquare(draw: (context: OffscreenCanvasRenderingContext2D) => void): Uint8ClampedArray {
  const context = new OffscreenCanvas(SIDE, SIDE).getContext('2d');
  if (!context) throw new Error('The browser cannot draw.');
  // A new canvas is transparent black, so without a white ground the colour values of black shapes
  // would not stand out.
  context.fillStyle = 'white';
  context.fillRect(0, 0, SIDE, SIDE);
  context.fillStyle = 'black';
  draw(context);
  return context.getImageData(0, 0, SIDE, SIDE).data;
}

async function loadDrawing(svg: string): Promise<HTMLImageElement> {
  const image = new Image(SIDE, SIDE);
  image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
  // An image that has not loaded yet would be drawn as nothing, without an error.
  await image.decode();
  return image;
}

test('the font shows every glyph as it was drawn, in the middle of its square', async () => {
  // A canvas does not wait for a font; it would draw with a fallback instead.
  await document.fonts.load(`${SIDE}px base-icons`, Icons.add);
  const wrong: string[] = [];
  for (const [file, svg] of Object.entries(drawings)) {
    const name = file.replace(/.*\/|\.svg/g, '') as keyof typeof glyphs;
    const image = await loadDrawing(svg);
    const drawn = drawSquare((context) => context.drawImage(image, 0, 0, SIDE, SIDE));
    const shown = drawSquare((context) => {
      context.font = `${SIDE}px base-icons`;
      // The text stands on its baseline, here the lower edge, so a glyph must fill the square
      // above it.
      context.fillText(unicodeToCharCode(glyphs[name]), 0, SIDE);
    });
    // There are four values to a pixel, and one that is black instead of white differs in three.
    // Six such pixels make 18 and pass, seven make 21 and fail.
    const differing = drawn.filter((value, index) => Math.abs(value - (shown[index] ?? 0)) > 128);
    if (differing.length > 20) wrong.push(name); // a few edges may be softer in one of the two
  }
  // The loop goes by the drawings, so a glyph without one would else go unnoticed.
  expect(Object.keys(drawings)).toHaveLength(Object.keys(glyphs).length);
  expect(wrong).toEqual([]);
});

test('an icon is a square for a finger, also in a line of text, and takes the size and class of its caller', () => {
  const { container } = render(
    <p>
      <Icon icon={Icons.videoOff} className="own" />
      <Icon icon={Icons.videoOff} style={{ fontSize: 64 }} />
    </p>,
  );
  const [icon, large] = container.querySelectorAll('span');
  expect(icon?.getBoundingClientRect()).toMatchObject({ width: 48, height: 48 });
  expect(icon).toHaveClass('own');
  expect(large?.getBoundingClientRect()).toMatchObject({ width: 92, height: 92 });
});

test('the mark of a choice turns from a grey ring into one with a dot, in the accent colour', () => {
  const { container, redraw } = render(<RadioButtonIcon />);
  // Kept across the redraw, so the mark has to change in place; a new element would leave this one
  // with its old look.
  const mark = container.firstElementChild;
  expect(mark).toHaveTextContent(Icons.radioButtonUnchecked);
  expect(mark).toHaveStyle({ color: 'rgb(109, 109, 109)' });

  redraw(<RadioButtonIcon selected />);
  expect(mark).toHaveTextContent(Icons.radioButtonChecked);
  expect(mark).toHaveStyle({ color: 'rgb(0, 122, 194)' });
});
