import { osdDisplay } from '../head/fonts';
import { CameraOsdInfo } from '../video/CameraOsdInfo';

/** A camera's on-screen text as the subscription channel reports it. */
type OsdRecord = {
  position: number;
  /** Bits of `osdDisplay`. */
  display: number;
  fontName: string;
  fontSize: number;
  kzFontColor: number;
  kzFontStyle: number;
  kzFontFamily: number;
  kzFontWeight: number;
  backgroundEnabled: boolean;
  backgroundColor: number;
  backgroundAlpha: number;
};

export function formatOsdInfo(record: Partial<OsdRecord>): CameraOsdInfo {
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
}
