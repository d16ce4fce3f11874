import { readPicture, request } from '@brinmoor/renderer';
import SearchStore from '../../stores/SearchStore';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { takeStill } from './SaveImageUtils';

/**
 * Milliseconds for which somebody waits who would be content with the picture that they see: while nothing comes, and altogether. A
 * large picture needs some time on most networks.
 */
const PATIENCE = { silence: 5000, whole: 30_000 };

const BEST_QUALITY = 10;

/** The very frame that a searched camera shows, in the size in which it was recorded; nothing where that can't be had soon. */
export async function loadRecordedFrame(camera: Camera, time: Date): Promise<HTMLCanvasElement | undefined> {
  const source = recorderCameraOf(camera);
  // An older web service gives only the frame at which it stands.
  const search = SearchStore.isLegacy() ? null : SearchStore.getSearch();
  const url = source && search?.getFrame(source, time, 0, 0, BEST_QUALITY);
  if (!url) return undefined;
  const signal = AbortSignal.timeout(PATIENCE.whole);
  const still = await request(
    url,
    { timeout: PATIENCE.silence, purpose: 'keeping', signal },
    readPicture,
  ).catch(() => undefined);
  return still && takeStill(still);
}
