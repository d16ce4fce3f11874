import { fontStyle, fontWeight } from '../../../api-v2/head/fonts';
import type { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { osdFonts } from '../../items/osdFonts';

/** The classes of colours, also for style sheets of host pages. */
const colors: Readonly<Record<number, string>> = {
  16777215: 'White',
  65535: 'Aqua',
  16711935: 'Fushia',
  16776960: 'Yellow',
  12632256: 'Silver',
  16711680: 'Red',
  65280: 'Lime',
  255: 'Blue',
  8421504: 'Gray',
  32896: 'Teal',
  8388736: 'Purple',
  8421376: 'Olive',
  0: 'Black',
  8388608: 'Maroon',
  32768: 'Green',
  128: 'Navy',
};

/** That of all texts of the page. */
const USUAL_FAMILY = 'Helvetica, Arial, sans-serif';

/** In points, as systems tell it: where one tells none, and the largest that fits the smallest panel. */
const USUAL_SIZE = 10;
const LARGEST_SIZE = 72;

export type TextFont = {
  readonly classNames: string;
  /** In points. */
  readonly size: number;
  readonly family: string;
  readonly color: string;
  readonly weight: 'bold' | 'normal';
  readonly style: 'italic' | 'normal';
  /** Whether the colour would be lost on the dark ground that other texts have. */
  readonly isDark: boolean;
};

/** How a camera's on-screen text looks. A font, size or colour that is no such thing gives way to the usual one. */
export function readFont(osd: CameraOsdInfo, hasNoFont = false): TextFont {
  const [fontClass, generic] = (!hasNoFont && Object.hasOwn(osdFonts, osd.font) && osdFonts[osd.font]) || [];
  const color = Number.isInteger(osd.fontColor) ? osd.fontColor & 0xffffff : 0xffffff;
  const size = osd.fontSize > 0 ? Math.min(osd.fontSize, LARGEST_SIZE) : USUAL_SIZE;
  return {
    classNames: [fontClass, colors[color]].filter(Boolean).join(' '),
    size,
    family: fontClass ? `${JSON.stringify(osd.font)}, ${generic}` : USUAL_FAMILY,
    color: `#${color.toString(16).padStart(6, '0')}`,
    weight: osd.fontWeight === fontWeight.bold ? 'bold' : 'normal',
    style: osd.fontStyle === fontStyle.italic ? 'italic' : 'normal',
    isDark: 0.3 * (color >> 16) + 0.6 * ((color >> 8) & 0xff) + 0.1 * (color & 0xff) < 80,
  };
}
