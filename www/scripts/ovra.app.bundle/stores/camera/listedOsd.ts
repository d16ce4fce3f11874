import { isEqual } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { cameraToOsd } from '../../libs/video/osdConversions';
import { getCameraKey } from '../../types/StoreUtils';
import type { KeptCameras } from './storedCameras';

type OsdByCamera = KeptCameras['osd'];

/**
 * Adds what a camera list tells of on-screen text, except where the recorder has been asked for all of it. Gives the
 * very same record when that is nothing new.
 */
export function withListedOsd(known: OsdByCamera, cameras: readonly KZWEB2.Camera[]): OsdByCamera {
  const news = cameras.flatMap((camera) => {
    const key = getCameraKey(camera);
    const listed = cameraToOsd(camera);
    return known[key]?.lastUpdated || isEqual(known[key], listed) ? [] : [[key, listed] as const];
  });
  return news.length > 0 ? { ...known, ...Object.fromEntries(news) } : known;
}
