/*
 * Translates a camera's on-screen text between the record of the web service and `CameraOsdInfo`.
 * `formatOsdInfo` reads a record and `toOsdRecord` writes one; the main difference is that the
 * record packs name, time, date and time zone into the bits of `display`, where the object has a
 * flag for each. `toShortOsd` reduces the object to what a camera list shows, with the position as
 * text.
 */
import { osdDisplay, osdPosition } from '../head/fonts';
import { flagOf, numberOf, type Reader, recordOf, textOf } from '../request/reading';
import type { CameraOsd } from '../video';
import { CameraOsdInfo } from '../video/CameraOsdInfo';

/** A camera's on-screen text as the web service tells and takes it. */
export type OsdRecord = {
  position: number;
  /** Bits of `osdDisplay`. */
  display: number;
  fontName: string;
  fontSize: number;
  /**
   * The members with "kz" are called `fontColor`, `fontStyle` and so on in `CameraOsdInfo`.
   */
  kzFontColor: number;
  kzFontStyle: number;
  kzFontFamily: number;
  kzFontWeight: number;
  backgroundEnabled: boolean;
  backgroundColor: number;
  backgroundAlpha: number;
};

/**
 * The `satisfies` makes the compiler complain when `OsdRecord` gets a member that isn't read here.
 */
const osdRecord = recordOf({
  position: numberOf,
  display: numberOf,
  fontName: textOf,
  fontSize: numberOf,
  kzFontColor: numberOf,
  kzFontStyle: numberOf,
  kzFontFamily: numberOf,
  kzFontWeight: numberOf,
  backgroundEnabled: flagOf,
  backgroundColor: numberOf,
  backgroundAlpha: numberOf,
} satisfies Record<keyof OsdRecord, Reader<unknown>>);

export const formatOsdInfo: Reader<CameraOsdInfo> = (sent) => {
  const record = osdRecord(sent);
  if (!record) return undefined;
  // Without `display` no bit is set, so all four flags are false.
  const { display = 0 } = record;
  return new CameraOsdInfo(
    record.position,
    (display & osdDisplay.name) !== 0,
    (display & osdDisplay.time) !== 0,
    (display & osdDisplay.date) !== 0,
    (display & osdDisplay.timezone) !== 0,
    record.fontName,
    record.fontSize,
    record.kzFontColor,
    record.kzFontStyle,
    record.kzFontFamily,
    record.kzFontWeight,
    record.backgroundEnabled,
    record.backgroundColor,
    record.backgroundAlpha,
  );
};

/**
 * A member added to `OsdRecord` has to be written here and passed on in `formatOsdInfo`, or it is
 * lost on the way back.
 */
export const toOsdRecord = (info: CameraOsdInfo): OsdRecord => ({
  position: info.position,
  display: info.getDisplayBitmask(),
  fontName: info.font,
  fontSize: info.fontSize,
  kzFontColor: info.fontColor,
  kzFontFamily: info.fontFamily,
  kzFontStyle: info.fontStyle,
  kzFontWeight: info.fontWeight,
  backgroundEnabled: info.backgroundEnabled,
  backgroundColor: info.backgroundColor,
  backgroundAlpha: info.backgroundAlpha,
});

/**
 * A number that isn't listed gives undefined, which `toShortOsd` turns into "none".
 */
export const positionTexts: Readonly<Record<number, string>> = {
  [osdPosition.topLeft]: 'top-left',
  [osdPosition.topCenter]: 'top-center',
  [osdPosition.topRight]: 'top-right',
  [osdPosition.bottomLeft]: 'bottom-left',
  [osdPosition.bottomCenter]: 'bottom-center',
  [osdPosition.bottomRight]: 'bottom-right',
};

/** What the camera list tells of an on-screen text. */
export const toShortOsd = ({ position, name, time, date, timezone }: CameraOsdInfo): CameraOsd => ({
  position: positionTexts[position] ?? 'none',
  name,
  time,
  date,
  timezone,
});
