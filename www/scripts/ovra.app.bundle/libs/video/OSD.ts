/*
 * The text on a camera's picture: its name, the date and the time. These are the application's own records of it,
 * which are also stored; `osdConversions.ts` turns them into those of the client library.
 */

/** Where in the picture the text stands. The values are those of the camera list. */
export const Position = {
  /** There is no text. */
  none: 'none',
  topLeft: 'top-left',
  topCenter: 'top-center',
  topRight: 'top-right',
  bottomLeft: 'bottom-left',
  bottomCenter: 'bottom-center',
  bottomRight: 'bottom-right',
} as const;
export type Position = (typeof Position)[keyof typeof Position];

/** What the text may hold, in the order in which it is offered. */
export const Template = { name: 'name', date: 'date', time: 'time', timezone: 'timezone' } as const;
export const Content = Template;
export type Content = (typeof Content)[keyof typeof Content];

/** The colours on offer: 24-bit numbers, red in the high byte. */
export const FontColor = {
  white: 0xffffff,
  aqua: 0x00ffff,
  fuchsia: 0xff00ff,
  yellow: 0xffff00,
  silver: 0xc0c0c0,
  red: 0xff0000,
  lime: 0x00ff00,
  blue: 0x0000ff,
  gray: 0x808080,
  teal: 0x008080,
  purple: 0x800080,
  olive: 0x808000,
  black: 0x000000,
  maroon: 0x800000,
  green: 0x008000,
  navy: 0x000080,
} as const;
export type FontColor = (typeof FontColor)[keyof typeof FontColor];

export const FontStyle = { normal: 'normal', italic: 'italic' } as const;
export type FontStyle = keyof typeof FontStyle;

export const FontWeight = { normal: 'normal', bold: 'bold' } as const;
export type FontWeight = keyof typeof FontWeight;

export const FontFamily = {
  default: 'default',
  roman: 'roman',
  swiss: 'swiss',
  script: 'script',
  decorative: 'decorative',
  teletype: 'teletype',
} as const;
export type FontFamily = keyof typeof FontFamily;

/** The fonts on offer. A recorder may have others. */
export const SupportedFonts = {
  arial: 'Arial',
  arialBlack: 'Arial Black',
  comicSans: 'Comic Sans MS',
  courier: 'Courier New',
  georgia: 'Georgia',
  impact: 'Impact',
  lucidaConsole: 'Lucida Console',
  lucida: 'Lucida Sans Unicode',
  palatino: 'Palatino Linotype',
  tahoma: 'Tahoma',
  times: 'Times New Roman',
  trebuchet: 'Trebuchet MS',
  verdana: 'Verdana',
} as const;

/** Points, where a recorder names no size. */
export const DEFAULT_FONT_SIZE = 10;

export type OsdFont = {
  name: string;
  size: number;
  color: FontColor;
  style: FontStyle;
  weight: FontWeight;
  family: FontFamily;
};

export type OsdSettings = {
  position: Position;
  content: readonly Content[];
  font: OsdFont;
  /** When the recorder was last asked; missing where only the camera list has told. */
  lastUpdated?: Date;
};

/** What the user has chosen anew. All else stays as it is on the recorder, which may know more than the application. */
export type OsdChanges = { position?: Position; content?: readonly Content[]; font?: Partial<OsdFont> };

/** As style sheets take a colour. */
export const colorToCss = (color: FontColor): string => `#${color.toString(16).padStart(6, '0')}`;

const genericFonts: Record<FontFamily, string> = {
  default: 'sans-serif',
  roman: 'serif',
  swiss: 'sans-serif',
  script: 'cursive',
  decorative: 'fantasy',
  teletype: 'monospace',
};

/** As style sheets take a font, with one of its kind for devices that lack it. */
export const generateFontStyle = (name: string, family: FontFamily): string =>
  `${JSON.stringify(name)}, ${genericFonts[family]}`;
