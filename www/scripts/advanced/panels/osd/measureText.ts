import type { TextFont } from './textFont';

let context: CanvasRenderingContext2D | null | undefined;
const known = new Map<string, number>();

/** How many widths are remembered: more than panels have texts. */
const MEMORY = 200;

/**
 * How wide a text is, in font sizes, without a look at the page's layout. All digits count as one that is as wide as any, so
 * that a clock is measured once.
 */
export function measureText(text: string, { style, weight, family }: TextFont): number {
  const wide = text.replace(/\d/g, '0');
  const font = `${style} ${weight} 100px ${family}`;
  const key = `${font}/${wide}`;
  const measured = known.get(key);
  if (measured !== undefined) return measured;
  context ??= document.createElement('canvas').getContext('2d');
  if (context) context.font = font;
  const width = context ? context.measureText(wide).width / 100 : wide.length / 2;
  if (known.size >= MEMORY) known.clear();
  known.set(key, width);
  return width;
}
