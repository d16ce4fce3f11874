import { Trigger } from '../../api-v2/events/Trigger';
import { AudioDevice } from '../../api-v2/video/AudioDevice';
import { Camera } from '../../api-v2/video/Camera';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { ownId } from './ownId';

/**
 * Tells apart whatever systems list: two of them may use the same number, and so may a camera and a soft trigger of one. It
 * stays the same through log-ins. A digital-PTZ view has a key of its own.
 */
export function keyOf(item: Camera | RecorderMap | Trigger | AudioDevice): string {
  const owner = item.server?.id ?? '';
  if (item instanceof Camera) return `${owner}/camera/${item.id}`;
  if (item instanceof Trigger) return `${owner}/trigger/${item.id}`;
  if (item instanceof AudioDevice) return `${owner}/audio/${item.id}`;
  return `${owner}/map/${ownId(item.id)}`;
}
