import * as KZWEB2 from '../../api-v2';
import type { SearchItem } from '../types/SearchItem';
import { isMissing } from './listings';
import ServerActions from './ServerActions';

/**
 * What a new search can ask for: a recorder refuses one that names a camera or a microphone that was deleted, and the lists still
 * hold that for a while. Where nothing would be left, the recorder is to say so.
 */
export function withoutMissing(items: readonly SearchItem[]): readonly SearchItem[] {
  const left = items.filter((item) => !isGone(item));
  return left.length > 0 ? left : items;
}

function isGone({ source }: SearchItem): boolean {
  if (source instanceof KZWEB2.Camera) {
    const { sourceCamera } = source; // no list names digital-PTZ views
    return isMissing(sourceCamera.server, ServerActions.fetchCameras, sourceCamera);
  }
  return (
    source instanceof KZWEB2.AudioDevice && isMissing(source.server, ServerActions.fetchAudioDevices, source)
  );
}
