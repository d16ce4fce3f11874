import { Path2D, PathOp, StrokeCap, StrokeJoin } from '@napi-rs/canvas';
import { windContours } from './windContours.ts';

/** The side of a glyph's square in units of the font. The drawings have a grid of 24. */
export const EM = 1200;
const SCALE = EM / 24;

/** An arc becomes as many curves as make it true to a thousandth of a unit. In an outline this small, few are enough. */
const SMALL = 1 / 400;

type Attributes = Readonly<Record<string, string | undefined>>;

const shapes: Readonly<Record<string, (attributes: Attributes) => Path2D>> = {
  path: ({ d }) => new Path2D(d),
  circle: ({ cx, cy, r }) => {
    const circle = new Path2D();
    circle.arc(Number(cx), Number(cy), Number(r), 0, 2 * Math.PI);
    circle.closePath();
    return circle;
  },
};

/**
 * Turns a drawing into one outline for a font, which knows no strokes. As on paper, what is drawn later covers what
 * lies beneath: black adds to the glyph, white takes away from it.
 */
export function outlineDrawing(svg: string): string {
  const outline = new Path2D();
  const paint = (area: Path2D, colour: string | undefined) =>
    outline.op(area, colour === 'white' ? PathOp.Difference : PathOp.Union);

  let common: Attributes = {};
  for (const [, name = '', text = ''] of svg.matchAll(/<(\w+)([^>]*)>/g)) {
    const own = readAttributes(text);
    if (name === 'svg') {
      common = own;
      continue;
    }
    const shape = shapes[name];
    if (!shape) throw new Error(`Drawings of icons consist of paths and circles, not of <${name}>.`);
    const attributes = { ...common, ...own };
    const path = shape(attributes).transform({ a: SCALE, b: 0, c: 0, d: SCALE, e: 0, f: 0 });
    if (attributes.fill !== 'none') paint(path, attributes.fill);
    if (attributes.stroke !== 'none') paint(strokeOf(path, attributes), attributes.stroke);
  }
  // The vertical axis of a font points up.
  const upright = outline.transform({ a: SMALL, b: 0, c: 0, d: -SMALL, e: 0, f: EM * SMALL });
  const toFontUnits = (number: string) => String(Math.round(Number(number) / SMALL));
  return windContours(upright.toSVGString().replaceAll(/-?[\d.]+(e-?\d+)?/g, toFontUnits));
}

const readAttributes = (text: string): Attributes =>
  Object.fromEntries([...text.matchAll(/([\w-]+)="([^"]*)"/g)].map(([, name, value]) => [name, value]));

const strokeOf = (path: Path2D, attributes: Attributes) =>
  new Path2D(path).stroke({
    width: Number(attributes['stroke-width']) * SCALE,
    miterLimit: Number(attributes['stroke-miterlimit']),
    join: StrokeJoin.Miter,
    cap: StrokeCap.Butt,
  });
