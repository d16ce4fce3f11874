/*
 * Provides what the lists of the on-screen text offer, and translates a camera's text into the
 * entries to select. Fonts and sizes are extended by the camera's own value, so it can be shown
 * even if it isn't usual. Colours and styles are fixed, so choicesOf needs a substitute for a
 * value outside them, which is for display and doesn't alter the text.
 */
import { fontColor, fontStyle, fontWeight } from '../../../api-v2/head/fonts';
import type { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { N_ } from '../../core/texts';
import { osdFonts } from '../../items/osdFonts';

/** Shown where a camera's on-screen text has none, or one that isn't offered. */
const USUAL = { font: 'Arial', fontSize: 10, fontColor: fontColor.yellow } as const;

/** Points. */
const sizes = [8, 9, 10, 11, 12, 14, 16, 18, 20, 24, 28, 32, 36, 48, 72];

export const colors = [
  { value: fontColor.black, name: N_('Black') },
  { value: fontColor.navy, name: N_('Navy') },
  { value: fontColor.blue, name: N_('Blue') },
  { value: fontColor.green, name: N_('Green') },
  { value: fontColor.teal, name: N_('Teal') },
  { value: fontColor.aqua, name: N_('Aqua') },
  { value: fontColor.maroon, name: N_('Maroon') },
  { value: fontColor.purple, name: N_('Purple') },
  { value: fontColor.olive, name: N_('Olive') },
  { value: fontColor.gray, name: N_('Gray') },
  { value: fontColor.silver, name: N_('Silver') },
  { value: fontColor.red, name: N_('Red') },
  { value: fontColor.fushia, name: N_('Fushia') },
  { value: fontColor.yellow, name: N_('Yellow') },
  { value: fontColor.white, name: N_('White') },
] as const;

/**
 * One entry stands for a pair of style and weight, and choicesOf finds it only if both match.
 */
export const styles = [
  { look: 'Regular', name: N_('Regular'), fontStyle: fontStyle.normal, fontWeight: fontWeight.light },
  { look: 'Italic', name: N_('Italic'), fontStyle: fontStyle.italic, fontWeight: fontWeight.light },
  { look: 'Bold', name: N_('Bold'), fontStyle: fontStyle.normal, fontWeight: fontWeight.bold },
  { look: 'BoldItalic', name: N_('Bold Italic'), fontStyle: fontStyle.italic, fontWeight: fontWeight.bold },
] as const;

/**
 * An empty font counts as the usual one. Object.hasOwn keeps a font called "constructor" from
 * passing as offered.
 */
export const isFontOffered = (font: string): boolean => Object.hasOwn(osdFonts, font || USUAL.font);

/** The fonts to choose from, and that which the camera has, whatever it is. */
export const fontsFor = ({ font }: CameraOsdInfo): string[] =>
  isFontOffered(font) ? Object.keys(osdFonts) : [font, ...Object.keys(osdFonts)];

/**
 * A camera with 13 gets it between 12 and 14. Zero becomes 10, which the Set keeps from appearing
 * twice. The comparison is needed because sort would otherwise order the numbers as text.
 */
export const sizesFor = ({ fontSize }: CameraOsdInfo): number[] =>
  [...new Set([...sizes, fontSize || USUAL.fontSize])].sort((one, other) => one - other);

/** What the lists show of a text. It may have what no list offers, and keeps that until another is chosen. */
export function choicesOf(osd: CameraOsdInfo): { font: string; size: number; color: number; style: string } {
  // A text that knows neither style nor weight is shown as Bold. Any other pair that `styles`
  // lacks gives an empty string, so no style is selected.
  const isUnknown = osd.fontStyle === fontStyle.unknown && osd.fontWeight === fontWeight.unknown;
  const style = styles.find(
    (offered) => offered.fontStyle === osd.fontStyle && offered.fontWeight === osd.fontWeight,
  );
  return {
    font: osd.font || USUAL.font,
    size: osd.fontSize || USUAL.fontSize,
    color: colors.find(({ value }) => value === osd.fontColor)?.value ?? USUAL.fontColor,
    style: isUnknown ? 'Bold' : (style?.look ?? ''),
  };
}
