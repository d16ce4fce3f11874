import { findKey } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { memberOf } from '../../types/StoredDocument';
import {
  Content,
  DEFAULT_FONT_SIZE,
  FontColor,
  FontFamily,
  FontStyle,
  FontWeight,
  type OsdFont,
  type OsdSettings,
  Position,
  SupportedFonts,
} from './OSD';

// The numbers of the web service for the application's words. A number without a word reads as the plain one.

const { fontFamily, fontStyle, fontWeight, osdPosition } = KZWEB2;

const positions: Record<Position, number> = {
  none: osdPosition.none,
  'top-left': osdPosition.topLeft,
  'top-center': osdPosition.topCenter,
  'top-right': osdPosition.topRight,
  'bottom-left': osdPosition.bottomLeft,
  'bottom-center': osdPosition.bottomCenter,
  'bottom-right': osdPosition.bottomRight,
};

const styles: Record<FontStyle, number> = { normal: fontStyle.normal, italic: fontStyle.italic };

const weights: Record<FontWeight, number> = { normal: fontWeight.light, bold: fontWeight.bold };

const families: Record<FontFamily, number> = {
  default: fontFamily.defaultFont,
  roman: fontFamily.roman,
  swiss: fontFamily.swiss,
  script: fontFamily.script,
  decorative: fontFamily.decorative,
  teletype: fontFamily.teletype,
};

const wordFor = <Word extends string>(numbers: Record<Word, number>, wanted: number): Word | undefined =>
  findKey(numbers, (number) => number === wanted);

const contentOf = (shown: { [Item in Content]?: boolean }): Content[] =>
  Object.values(Content).filter((item) => shown[item]);

/** What the camera list tells. It says nothing of the font, so that is made up until the recorder has been asked. */
export function cameraToOsd({ osd }: KZWEB2.Camera): OsdSettings {
  return {
    position: memberOf(Position, osd.position) ?? Position.none,
    content: contentOf(osd),
    font: {
      name: SupportedFonts.arial,
      size: DEFAULT_FONT_SIZE,
      color: FontColor.yellow,
      style: FontStyle.normal,
      weight: FontWeight.bold,
      family: FontFamily.swiss,
    },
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
  return {
    name: info.font || SupportedFonts.arial,
    size: info.fontSize || DEFAULT_FONT_SIZE,
    color: memberOf(FontColor, info.fontColor) ?? FontColor.yellow,
    style: wordFor(styles, info.fontStyle) ?? FontStyle.normal,
    weight: wordFor(weights, info.fontWeight) ?? FontWeight.normal,
    family: wordFor(families, info.fontFamily) ?? FontFamily.default,
  };
}

/** The application knows nothing of a background: there is none in what this gives. */
export function osdToCameraOsdInfo({ position, content, font }: OsdSettings): KZWEB2.CameraOsdInfo {
  return new KZWEB2.CameraOsdInfo(
    positions[position],
    content.includes(Content.name),
    content.includes(Content.time),
    content.includes(Content.date),
    content.includes(Content.timezone),
    font.name,
    font.size,
    font.color,
    styles[font.style],
    families[font.family],
    weights[font.weight],
  );
}
