import { fontFamily, osdDisplay, osdPosition } from '../../www/scripts/api-v2/head/fonts';

/** The settings of a camera's on-screen text, under the names by which clients read and write them. */
export const defaultOsd = {
  position: 0,
  display: 0,
  fontName: 'Sans',
  /** Points. */
  fontSize: 10,
  kzFontColor: 0xffffff,
  kzFontStyle: 0,
  kzFontFamily: 0,
  kzFontWeight: 0,
  backgroundEnabled: false,
  backgroundColor: 0,
  backgroundAlpha: 0,
};

export type Osd = typeof defaultOsd;

/** The text that a camera has where nobody has thought about it. */
export const nameAndClock: Osd = {
  ...defaultOsd,
  position: osdPosition.topLeft,
  display: osdDisplay.name | osdDisplay.date | osdDisplay.time,
  fontName: 'Arial',
  fontSize: 9,
  kzFontFamily: fontFamily.swiss,
};

/** Whether clients write a text over the camera's pictures. */
export const hasText = ({ position, display }: Osd): boolean =>
  position !== osdPosition.none && display !== 0;

/** A password that protects the viewing of a camera, and the sessions that have given it. */
export type Protection = { password: string; liftedFor: string[] };
