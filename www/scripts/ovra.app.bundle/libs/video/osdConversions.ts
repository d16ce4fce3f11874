/*
 * Translates the text shown over a camera's picture between the web service's form and the
 * application's settings. Two readers build complete settings, one from the camera list and one
 * from the recorder's own answer, and fill gaps with defaults. The writer goes the other way and
 * passes on only what a change names. Both directions share the tables below, so a word added
 * there is read and written alike.
 */
import { findKey, pickBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { memberOf } from '../../types/StoredDocument';
import {
  Content,
  DEFAULT_FONT_SIZE,
  FontColor,
  FontFamily,
  FontStyle,
  FontWeight,
  type OsdChanges,
  type OsdFont,
  type OsdSettings,
  Position,
  SupportedFonts,
} from './OSD';

// The numbers of the web service for the application's words. A number without a word reads as the plain one.

const positions: Record<Position, number> = {
  none: KZWEB2.osdPosition.none,
  'top-left': KZWEB2.osdPosition.topLeft,
  'top-center': KZWEB2.osdPosition.topCenter,
  'top-right': KZWEB2.osdPosition.topRight,
  'bottom-left': KZWEB2.osdPosition.bottomLeft,
  'bottom-center': KZWEB2.osdPosition.bottomCenter,
  'bottom-right': KZWEB2.osdPosition.bottomRight,
};

const styles: Record<FontStyle, number> = {
  normal: KZWEB2.fontStyle.normal,
  italic: KZWEB2.fontStyle.italic,
};

/**
 * The plain weight is the service's light one. Any number other than that of bold reads as normal
 * too, so writing it back sends light.
 */
const weights: Record<FontWeight, number> = { normal: KZWEB2.fontWeight.light, bold: KZWEB2.fontWeight.bold };

const families: Record<FontFamily, number> = {
  default: KZWEB2.fontFamily.defaultFont,
  roman: KZWEB2.fontFamily.roman,
  swiss: KZWEB2.fontFamily.swiss,
  script: KZWEB2.fontFamily.script,
  decorative: KZWEB2.fontFamily.decorative,
  teletype: KZWEB2.fontFamily.teletype,
};

/**
 * Reads a table backwards. A number that is not in it gives undefined, and the callers choose the
 * default.
 */
const wordFor = <Word extends string>(numbers: Record<Word, number>, wanted: number): Word | undefined =>
  findKey(numbers, (number) => number === wanted);

/**
 * The result follows the order of `Content`, whatever the order of the fields in the answer.
 */
const contentOf = (shown: { [Item in Content]?: boolean }): Content[] =>
  Object.values(Content).filter((item) => shown[item]);

/** The font of a text of which only the list has told. */
export const PRESUMED_FONT: OsdFont = {
  name: SupportedFonts.arial,
  size: DEFAULT_FONT_SIZE,
  color: FontColor.yellow,
  style: FontStyle.normal,
  weight: FontWeight.bold,
  family: FontFamily.swiss,
};

/** What the camera list tells. It says nothing of the font, so that is made up until the recorder has been asked. */
export function cameraToOsd({ osd }: KZWEB2.Camera): OsdSettings {
  // There is no `lastUpdated` here, unlike in settings that come from the recorder itself.
  return {
    position: memberOf(Position, osd.position) ?? Position.none,
    content: contentOf(osd),
    font: PRESUMED_FONT,
  };
}

/** What the recorder has just told. */
export function cameraOsdInfoToOsd(info: KZWEB2.CameraOsdInfo): OsdSettings {
  return {
    position: wordFor(positions, info.position) ?? Position.none,
    content: contentOf(info),
    font: cameraOsdInfoToFont(info),
    lastUpdated: new Date(),
  };
}

function cameraOsdInfoToFont(info: KZWEB2.CameraOsdInfo): OsdFont {
  // The name and the size use `||`, so an empty name or a size of 0 also falls back to the
  // default. The others fall back when the value is unknown.
  return {
    name: info.font || SupportedFonts.arial,
    size: info.fontSize || DEFAULT_FONT_SIZE,
    color: memberOf(FontColor, info.fontColor) ?? FontColor.yellow,
    style: wordFor(styles, info.fontStyle) ?? FontStyle.normal,
    weight: wordFor(weights, info.fontWeight) ?? FontWeight.normal,
    family: wordFor(families, info.fontFamily) ?? FontFamily.default,
  };
}

/** What the recorder is to change. */
export function osdToCameraOsdInfo({
  position,
  content,
  font = {},
}: OsdChanges): Partial<KZWEB2.CameraOsdInfo> {
  const { name, size, color, style, family, weight } = font;
  // What the change leaves out must stay undefined here. Without `content` all four flags are
  // undefined, while an empty list makes them all false and so switches every item off. The
  // position `none` is a word like the others and is sent as its number.
  const values = {
    position: position && positions[position],
    name: content?.includes(Content.name),
    time: content?.includes(Content.time),
    date: content?.includes(Content.date),
    timezone: content?.includes(Content.timezone),
    font: name,
    fontSize: size,
    fontColor: color,
    fontStyle: style && styles[style],
    fontFamily: family && families[family],
    fontWeight: weight && weights[weight],
  };
  // Compares with undefined instead of testing for truth, since false and 0 are values that the
  // recorder has to get.
  return pickBy(values, (value) => value !== undefined);
}
