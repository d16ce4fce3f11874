import { readPicture, request } from '@brinmoor/renderer';
import { maxBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { getLiveSources } from '../../stores/aggregators/panelSources';
import ClockStore from '../../stores/ClockStore';
import type { Camera } from '../../types/Camera';
import { takeStill } from './SaveImageUtils';

/** Milliseconds for which somebody waits who would be content with the picture that they see. What happens there goes on. */
const PATIENCE = 3000;

const BEST_QUALITY = 10;

/**
 * What a camera sees now, in the size of the largest stream that a panel may play of it; nothing where that can't be had soon. A
 * digital-PTZ view gives its own picture.
 */
export async function loadLiveFrame(
  camera: Camera,
): Promise<{ picture: HTMLCanvasElement; time: Date } | undefined> {
  const pictures = getLiveSources(camera, BEST_QUALITY).flatMap(({ userdata: stream }) => {
    const url = stream instanceof KZWEB2.Camera && stream.getFrame(0, 0, BEST_QUALITY);
    return url ? [{ url, stream }] : [];
  });
  const largest = maxBy(pictures, ({ stream: { resolution } }) =>
    resolution ? resolution.width * resolution.height : 0,
  );
  if (!largest) return undefined;
  const options = { timeout: PATIENCE, signal: AbortSignal.timeout(PATIENCE) };
  return request(largest.url, options, async (response) => {
    const time = ClockStore.getNow(camera.serverKey);
    const still = await readPicture(response);
    return still && { picture: takeStill(still), time };
  }).catch(() => undefined);
}
