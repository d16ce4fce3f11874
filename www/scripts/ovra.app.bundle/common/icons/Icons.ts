import { glyphs } from '@brinmoor/icons';
import { type IconName, iconNameMap } from './iconNameMap';

/** The one-character text of a code point that is written in hexadecimal. */
export const unicodeToCharCode = (codePoint: string): string =>
  String.fromCodePoint(Number.parseInt(codePoint, 16));

/** Looks up the character of every name: the first map leads from names to glyphs, the second from there to code points. */
export function generateIconsFromMap<Name extends string, Glyph extends string>(
  names: Readonly<Record<Name, Glyph>>,
  codePoints: Readonly<Record<Glyph, string>>,
): Readonly<Record<Name, string>> {
  const characters = Object.entries<Glyph>(names).map(([name, glyph]) => [
    name,
    unicodeToCharCode(codePoints[glyph]),
  ]);
  return Object.fromEntries(characters);
}

/** Every pictogram of the application, as the character that `Icon` draws in the icon font. */
export const Icons: Readonly<Record<IconName, string>> = generateIconsFromMap(iconNameMap, glyphs);
export default Icons;
