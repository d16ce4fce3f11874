import { type Details, flagOf, numberOf, textOf } from '../request/reading';
import { FontInfo } from './FontInfo';

/** The members that tell a font. They stand in a record of their own, or among others. */
export const fontMembers = {
  fontName: textOf,
  fontSize: numberOf,
  fontStyle: numberOf,
  fontColor: numberOf,
  fontFamily: numberOf,
  fontWeight: numberOf,
  underline: flagOf,
};

export function readFont(details: Partial<Details<typeof fontMembers>>): FontInfo {
  const { fontName, fontSize, fontStyle, fontColor, fontFamily, fontWeight, underline } = details;
  return new FontInfo(fontName, fontSize, fontStyle, fontColor, fontFamily, fontWeight, underline);
}
