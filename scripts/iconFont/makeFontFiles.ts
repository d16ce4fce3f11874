import svg2ttf from 'svg2ttf';
import ttf2eot from 'ttf2eot';
import ttf2woff from 'ttf2woff';
import { compress } from 'wawoff2';
import { EM, outlineDrawing } from './outlineDrawing.ts';

export type Glyph = {
  name: string;
  /** In hexadecimal. */
  codePoint: string;
  /** The drawing. */
  svg: string;
};

/** Makes the icon font in every form that a web view may ask for, by file extension. */
export async function makeFontFiles(glyphs: readonly Glyph[]): Promise<Record<string, string | Uint8Array>> {
  const svg = makeSvgFont(glyphs);
  // The same drawings give the same font, whenever it is made.
  const ttf = svg2ttf(svg, {
    ts: 0,
    description: 'The icons of the application.',
    url: 'about:blank',
  }).buffer;
  return { svg, ttf, eot: ttf2eot(ttf), woff: ttf2woff(ttf), woff2: await compress(ttf) };
}

/** Glyphs stand on the base line and fill the line, so that each lies exactly in the middle of its square. */
const makeSvgFont = (glyphs: readonly Glyph[]) => `<svg xmlns="http://www.w3.org/2000/svg"><defs>
<font id="base-icons" horiz-adv-x="${EM}">
<font-face font-family="base-icons" units-per-em="${EM}" ascent="${EM}" descent="0"/>
${glyphs.map(({ name, codePoint, svg }) => `<glyph glyph-name="${name}" unicode="&#x${codePoint};" d="${outlineDrawing(svg)}"/>`).join('\n')}
</font></defs></svg>
`;
