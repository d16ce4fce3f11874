import { groupBy } from '../../../api-v2/util/groupBy';
import {
  Content,
  DEFAULT_FONT_SIZE,
  FontColor,
  FontFamily,
  FontStyle,
  FontWeight,
  type OsdSettings,
  Position,
  SupportedFonts,
} from '../../libs/video/OSD';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import {
  documentIn,
  documentsIn,
  memberOf,
  numberIn,
  type StoredDocument,
  textIn,
} from '../../types/StoredDocument';
import type { ByServer } from './cameraRecords';

/** How fast the user wants a camera to move, from 1 to 100. */
export type CameraSettings = {
  ptz?: { speed: number };
  /** For every digital-PTZ view of the camera. */
  digitalPtz?: { speed: number };
};

/** What outlives a run. All but the copies is filed by camera key. */
export type KeptCameras = {
  settings: Readonly<Record<string, CameraSettings>>;
  archiveCameras: ByServer<ArchiveCamera>;
  osd: Readonly<Record<string, OsdSettings>>;
};

export type CameraDocument = {
  cameras: StoredDocument[];
  archiveCameras: StoredDocument[];
  osd: StoredDocument[];
};

export const toCameraDocument = ({ settings, archiveCameras, osd }: KeptCameras): CameraDocument => ({
  cameras: Object.entries(settings).map(([cameraKey, speeds]) => ({ cameraKey, ...speeds })),
  archiveCameras: Object.values(archiveCameras).flatMap((copies) => copies.map((copy) => copy.toStorage())),
  osd: Object.entries(osd).map(([key, { lastUpdated, ...text }]) => ({
    ...text,
    ...(lastUpdated && { lastUpdated: lastUpdated.toISOString() }),
    key,
  })),
});

/** Leaves out the entries that are damaged. */
export function readCameraDocument(document: StoredDocument): KeptCameras {
  const copies = documentsIn(document, 'archiveCameras').flatMap(
    (stored) => ArchiveCamera.fromStorage(stored) ?? [],
  );
  return {
    settings: readByKey(document, 'cameras', 'cameraKey', readSettings),
    archiveCameras: Object.fromEntries(groupBy(copies, ({ serverKey }) => serverKey)),
    osd: readByKey(document, 'osd', 'key', readOsd),
  };
}

function readByKey<Entry>(
  document: StoredDocument,
  list: string,
  keyName: string,
  read: (stored: StoredDocument) => Entry,
): Record<string, Entry> {
  const entries = documentsIn(document, list).filter((stored) => textIn(stored, keyName) !== '');
  return Object.fromEntries(entries.map((stored) => [textIn(stored, keyName), read(stored)]));
}

function readSettings(stored: StoredDocument): CameraSettings {
  const [ptz, digitalPtz] = ['ptz', 'digitalPtz'].map((name) => numberIn(documentIn(stored, name), 'speed'));
  return {
    ...(ptz !== undefined && { ptz: { speed: ptz } }),
    ...(digitalPtz !== undefined && { digitalPtz: { speed: digitalPtz } }),
  };
}

function readOsd(stored: StoredDocument): OsdSettings {
  const font = documentIn(stored, 'font');
  const items = Array.isArray(stored.content) ? stored.content : [];
  const lastUpdated = new Date(textIn(stored, 'lastUpdated'));
  return {
    position: memberOf(Position, stored.position) ?? Position.none,
    content: Object.values(Content).filter((item) => items.includes(item)),
    font: {
      name: textIn(font, 'name') || SupportedFonts.arial,
      size: numberIn(font, 'size') || DEFAULT_FONT_SIZE,
      color: memberOf(FontColor, font.color) ?? FontColor.yellow,
      style: memberOf(FontStyle, font.style) ?? FontStyle.normal,
      weight: memberOf(FontWeight, font.weight) ?? FontWeight.normal,
      family: memberOf(FontFamily, font.family) ?? FontFamily.default,
    },
    ...(!Number.isNaN(lastUpdated.getTime()) && { lastUpdated }),
  };
}
