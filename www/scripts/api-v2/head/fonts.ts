export const fontStyle = { unknown: -1, normal: 0, italic: 1 } as const;
export const fontWeight = { unknown: -1, light: 0, bold: 1 } as const;
export const fontFamily = {
  unknown: -1,
  defaultFont: 0,
  roman: 1,
  swiss: 2,
  script: 3,
  decorative: 4,
  teletype: 5,
} as const;

/** Colours as 24-bit numbers, red in the high byte. */
export const fontColor = {
  unknown: -1,
  white: 0xffffff,
  aqua: 0x00ffff,
  fushia: 0xff00ff,
  yellow: 0xffff00,
  silver: 0xc0c0c0,
  red: 0xff0000,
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

/** Where a camera's on-screen text stands. */
export const osdPosition = {
  none: 0,
  topLeft: 1,
  topCenter: 2,
  topRight: 3,
  bottomLeft: 7,
  bottomCenter: 8,
  bottomRight: 9,
} as const;

/** The bits that say what a camera's on-screen text holds. */
export const osdDisplay = { name: 1, time: 2, date: 4, timezone: 8 } as const;
