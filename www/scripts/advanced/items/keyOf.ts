import { Trigger } from '../../api-v2/events/Trigger';
import type { ItemId } from '../../api-v2/ItemId';
import type { Server } from '../../api-v2/Server';
import { AudioDevice } from '../../api-v2/video/AudioDevice';
import { Camera } from '../../api-v2/video/Camera';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { ownId } from '../core/ownId';

type Kind = 'camera' | 'trigger' | 'audio' | 'map';

/**
 * Tells apart whatever systems list: two of them may use the same number, and so may a camera and a soft trigger of one. It
 * stays the same through log-ins. A digital-PTZ view has a key of its own.
 */
export function keyOf(item: Camera | RecorderMap | Trigger | AudioDevice): string {
  const { server, id } = item;
  if (item instanceof Camera) return keyIn(server, 'camera', id);
  if (item instanceof Trigger) return keyIn(server, 'trigger', id);
  if (item instanceof AudioDevice) return keyIn(server, 'audio', id);
  return keyIn(server, 'map', ownId(id));
}

/** The same key for something of which only the id is known. */
export const keyIn = (server: Server | null | undefined, kind: Kind, id: ItemId): string =>
  `${server?.id ?? ''}/${kind}/${id}`;
