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
import { PRESUMED_FONT } from '../../libs/video/osdConversions';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import {
  documentIn,
  documentsIn,
  memberOf,
  numberIn,
  type StoredDocument,
  textIn,
} from '../../types/StoredDocument';
import { serverKeyFromCameraKey } from '../../types/StoreUtils';
import type { ByServer } from './cameraRecords';

/** How fast the user wants a camera to move, from 1 to 100. */
export type CameraSettings = {
  ptz?: { speed: number };
  /** For every digital-PTZ view of the camera. */
  digitalPtz?: { speed: number };
};

/** By camera key. */
export type OsdByCamera = Readonly<Record<string, OsdSettings>>;

/** What outlives a run. */
export type KeptCameras = {
  /** By camera key. */
  settings: Readonly<Record<string, CameraSettings>>;
  archiveCameras: ByServer<ArchiveCamera>;
  /** By server key, so that the list of one recorder leaves the thousands of cameras alone that others have. */
  osd: Readonly<Record<string, OsdByCamera>>;
};

export type CameraDocument = {
  cameras: StoredDocument[];
  archiveCameras: StoredDocument[];
  osd: StoredDocument[];
};

export const toCameraDocument = ({ settings, archiveCameras, osd }: KeptCameras): CameraDocument => ({
  cameras: Object.entries(settings).map(([cameraKey, speeds]) => ({ cameraKey, ...speeds })),
  archiveCameras: Object.values(archiveCameras).flatMap((copies) => copies.map((copy) => copy.toStorage())),
  // Of most cameras, only the list has told, and at a large site there are thousands.
  osd: Object.values(osd)
    .flatMap(Object.entries<OsdSettings>)
    .map(([key, { lastUpdated, font, ...text }]) => ({
      ...text,
      ...(font !== PRESUMED_FONT && { font }),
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
    osd: groupByServer(readByKey(document, 'osd', 'key', readOsd)),
  };
}

const groupByServer = (osd: OsdByCamera): KeptCameras['osd'] =>
  Object.fromEntries(
    Array.from(
      groupBy(Object.entries(osd), ([key]) => serverKeyFromCameraKey(key)),
      ([serverKey, own]) => [serverKey, Object.fromEntries(own)],
    ),
  );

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
    font: !stored.font
      ? PRESUMED_FONT
      : {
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
