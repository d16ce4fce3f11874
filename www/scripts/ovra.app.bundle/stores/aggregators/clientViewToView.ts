import * as KZWEB2 from '../../../api-v2';
import type { ClientView, ItemReference, StoredDigitalPtz } from '../../types/ClientView';
import ServerStore from '../ServerStore';

/** A view of this device as one of the web service. Cameras of recorders that are not known are left out. */
export function clientViewToView(view?: ClientView): KZWEB2.View {
  const folder = new KZWEB2.ViewFolder();
  if (!view) return new KZWEB2.View('', folder);
  const { name, size, items, audio } = view;
  const cameras = items.flatMap(({ index, digitalPtz, ...reference }) =>
    toSlotItem(reference, KZWEB2.Camera, index, toStreamType(digitalPtz)),
  );
  const sound = audio?.input ? toSlotItem(audio.input, KZWEB2.AudioDevice) : [];
  return new KZWEB2.View(name, folder, [...cameras, ...sound], size);
}

function toSlotItem(
  { serverKey, item }: ItemReference,
  type: KZWEB2.ViewItemKind,
  slot?: number,
  digitalPtzType?: string,
): KZWEB2.ViewSlotItem[] {
  const server = ServerStore.getServerByKey(serverKey);
  return server ? [new KZWEB2.ViewSlotItem(item, server, type, slot, digitalPtzType)] : [];
}

/** The type of the stream that a recorder makes. For the type "normal" it makes none. */
const toStreamType = (digitalPtz?: StoredDigitalPtz) =>
  digitalPtz?.type === KZWEB2.digitalPtzTypes.normal ? undefined : digitalPtz?.type;
