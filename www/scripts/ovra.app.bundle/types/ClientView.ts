import { uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { documentIn, documentsIn, idIn, numberIn, type StoredDocument, textIn } from './StoredDocument';

/** A camera or an audio device, by its recorder and its id there. */
export type ItemReference = { serverKey: string; item: ItemId };

/** For the type "normal" the rectangle is the panel's region of interest, else that of the recorder's stream. */
export type StoredDigitalPtz = {
  type: string;
  top?: number;
  left?: number;
  width?: number;
  height?: number;
  /** Those for which a region of interest was chosen, width divided by height. Older documents don't tell them. */
  panelShape?: number;
  pictureShape?: number;
  /** The pixels of the camera's picture, in which the rectangle of a stream counts. Older documents don't tell them. */
  pictureWidth?: number;
  pictureHeight?: number;
  /** That at which a dewarped view was left. */
  preset?: ItemId;
};

export type ClientViewItem = ItemReference & {
  /** The slot. */
  index: number;
  /** One of `ViewSlotItemTypes`. */
  type: number;
  digitalPtz?: StoredDigitalPtz;
};

/** A view that is kept on this device. It stands in stored documents and backups, so its form must stay as it is. */
export type ClientView = {
  name: string;
  /** The number of panels. */
  size: number;
  items: readonly ClientViewItem[];
  audio?: { input?: ItemReference; output?: ItemReference };
};

/** The `audio` member of a view, which is there only with a device. */
export function toAudioMember(input?: ItemReference, output?: ItemReference): Pick<ClientView, 'audio'> {
  return input || output ? { audio: { ...(input && { input }), ...(output && { output }) } } : {};
}

/** A camera of a view by its slot, or one of its two audio devices. */
type ClientViewPlace = number | 'input' | 'output';

/** The view with only those of its cameras and audio devices that pass a test. */
export function filterClientView(
  { name, size, items, audio }: ClientView,
  isKept: (reference: ItemReference, place: ClientViewPlace) => boolean,
): ClientView {
  const keep = (place: 'input' | 'output') =>
    audio?.[place] && isKept(audio[place], place) ? audio[place] : undefined;
  return {
    name,
    size,
    items: items.filter((item) => isKept(item, item.index)),
    ...toAudioMember(keep('input'), keep('output')),
  };
}

/** More than the scroll view of any site has. A damaged document must not ask for millions of panels. */
const MAX_PANELS = 10_000;

/** Reads a view back, without what is damaged in it. One without panels is none. */
export function readClientView(document: StoredDocument): ClientView | undefined {
  const size = countIn(document, 'size');
  if (!size) return undefined;
  const items = readItems(document, 'items');
  const audio = documentIn(document, 'audio');
  return {
    name: textIn(document, 'name'),
    size,
    items: uniqBy(items, ({ index }) => index),
    ...toAudioMember(readReference(documentIn(audio, 'input')), readReference(documentIn(audio, 'output'))),
  };
}

export const readItems = (document: StoredDocument, name: string): ClientViewItem[] =>
  documentsIn(document, name).flatMap((item) => readItem(item) ?? []);

function readItem(document: StoredDocument): ClientViewItem | undefined {
  const index = countIn(document, 'index');
  const reference = readReference(document);
  if (index === undefined || !reference) return undefined;
  const item = { index, ...reference, type: KZWEB2.ViewSlotItemTypes.camera };
  return document.digitalPtz
    ? { ...item, digitalPtz: readDigitalPtz(documentIn(document, 'digitalPtz')) }
    : item;
}

export function readReference(document: StoredDocument): ItemReference | undefined {
  const serverKey = textIn(document, 'serverKey');
  const item = idIn(document, 'item');
  return serverKey && item !== undefined ? { serverKey, item } : undefined;
}

const readDigitalPtz = (document: StoredDocument): StoredDigitalPtz => ({
  type: textIn(document, 'type') || KZWEB2.digitalPtzTypes.normal,
  top: numberIn(document, 'top'),
  left: numberIn(document, 'left'),
  width: numberIn(document, 'width'),
  height: numberIn(document, 'height'),
  panelShape: numberIn(document, 'panelShape'),
  pictureShape: numberIn(document, 'pictureShape'),
  pictureWidth: numberIn(document, 'pictureWidth'),
  pictureHeight: numberIn(document, 'pictureHeight'),
  preset: idIn(document, 'preset'),
});

function countIn(document: StoredDocument, name: string): number | undefined {
  const count = numberIn(document, name) ?? -1;
  return Number.isInteger(count) && count >= 0 && count <= MAX_PANELS ? count : undefined;
}
