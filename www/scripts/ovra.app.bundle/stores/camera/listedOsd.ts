import type * as KZWEB2 from '../../../api-v2';
import type { OsdSettings } from '../../libs/video/OSD';
import { cameraToOsd, PRESUMED_FONT } from '../../libs/video/osdConversions';
import { getCameraKey } from '../../types/StoreUtils';
import type { OsdByCamera } from './storedCameras';

/**
 * Adds what the camera list of a recorder tells of on-screen text, except where the recorder has been asked for all of it. Gives the
 * very same record when that is nothing new.
 *
 * @param known of this recorder
 */
export function withListedOsd(known: OsdByCamera = {}, cameras: readonly KZWEB2.Camera[]): OsdByCamera {
  const news = cameras.flatMap((camera) => {
    const key = getCameraKey(camera);
    const listed = cameraToOsd(camera);
    return known[key]?.lastUpdated || isSameText(known[key], listed) ? [] : [[key, listed] as const];
  });
  return news.length > 0 ? { ...known, ...Object.fromEntries(news) } : known;
}

/** A list tells no more than this. */
const isSameText = (known: OsdSettings | undefined, { position, content }: OsdSettings) =>
  known?.font === PRESUMED_FONT && known.position === position && known.content.join() === content.join();
