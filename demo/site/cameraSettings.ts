/** The settings of a camera's on-screen text, under the names by which clients read and write them. */
export const defaultOsd = {
  position: 0,
  display: 0,
  fontName: 'Sans',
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

/** A password that protects the viewing of a camera, and the sessions that have given it. */
export type Protection = { password: string; liftedFor: string[] };
