import { expect, test } from 'vitest';
import { render } from '../../../../../test/browser/render';
import { Icon } from './Icon';
import { Icons } from './Icons';
import { RadioButtonIcon } from './RadioButtonIcon';

test('every icon has a character of its own, but the two that show the same cross', () => {
  const characters = Object.values(Icons);
  expect(characters).toHaveLength(115);
  expect(new Set(characters).size).toBe(114);
  expect(Icons.cancel).toBe(Icons.clear);
  expect(characters.filter((character) => !/^\p{Private_Use}$/u.test(character))).toEqual([]);
});

/** Where a glyph has ink, on the grid of 24 units that it was drawn on. */
async function drawGlyph(icon: string) {
  await document.fonts.load('240px base-icons', icon);
  const context = new OffscreenCanvas(240, 240).getContext('2d');
  if (!context) throw new Error('The browser cannot draw.');
  context.font = '240px base-icons';
  context.fillText(icon, 0, 240);
  const { data } = context.getImageData(0, 0, 240, 240);
  return (x: number, y: number) => (data[(y * 10 * 240 + x * 10) * 4 + 3] ?? 0) > 127;
}

test.each([
  { name: 'checkbox', what: 'the frame', x: 4, y: 12, ink: true },
  { name: 'checkbox', what: 'the hole in it', x: 12, y: 12, ink: false },
  { name: 'checkbox', what: 'the room around it', x: 2.5, y: 12, ink: false },
  { name: 'checkboxChecked', what: 'the area', x: 5, y: 5, ink: true },
  { name: 'checkboxChecked', what: 'the tick cut out of it', x: 10.5, y: 15.7, ink: false },
  { name: 'radioButtonChecked', what: 'the dot in the hole', x: 12, y: 12, ink: true },
  { name: 'selectArrow', what: 'the tip, which points down', x: 12, y: 15, ink: true },
  { name: 'selectArrow', what: 'the room beside the tip', x: 6, y: 15, ink: false },
] as const)('the font draws $name as it was drawn: $what', async ({ name, x, y, ink }) => {
  const hasInk = await drawGlyph(Icons[name]);
  expect(hasInk(x, y)).toBe(ink);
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
  const mark = container.firstElementChild;
  expect(mark).toHaveTextContent(Icons.radioButtonUnchecked);
  expect(mark).toHaveStyle({ color: 'rgb(109, 109, 109)' });

  redraw(<RadioButtonIcon selected />);
  expect(mark).toHaveTextContent(Icons.radioButtonChecked);
  expect(mark).toHaveStyle({ color: 'rgb(0, 122, 194)' });
});
