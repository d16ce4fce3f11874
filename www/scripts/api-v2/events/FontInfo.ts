/*
 * Holds a font description whose defaults, taken for each argument that is left out, give white
 * Sans of size 10.
 */
import { fontColor, fontFamily, fontStyle, fontWeight } from '../head/fonts';

/** A font as the web service describes it. */
export class FontInfo {
  constructor(
    readonly font = 'Sans',
    readonly size = 10,
    readonly style: number = fontStyle.normal,
    readonly color: number = fontColor.white,
    readonly family: number = fontFamily.defaultFont,
    readonly weight: number = fontWeight.light,
    readonly underline = false,
  ) {}
}
