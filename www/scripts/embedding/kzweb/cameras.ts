import { feedImage } from '../../api-v2/util/feedImage';
import { awaitedSearches } from './awaitedSearches';
import type { Camera, CameraEntry } from './Camera';
import { listIn, type Reply } from './replies';
import { askForList, type Callback, NO_CONFIGURATION, pairs } from './requests';
import { idOf, keyFor, type ServerOrId } from './Server';
import { askOtherSite, createHandler, requireCallback } from './scriptCalls';

/** What a camera list tells beside the cameras. `osd` is true where the recorder tells its time zone. */
type Information = { timezone?: number; osd?: boolean };

/** @param second the callback, or a record to be filled while the page waits */
export function getList(server: ServerOrId, second?: Callback | Information): Camera[] | 2 | -1 {
  const s = idOf(server);
  if (kzweb.targetHost !== -1) {
    requireCallback(second);
    const path = `${kzweb.cameraListURL}?${pairs({ s, ...keyFor(server), output: 'json' })}`;
    return askOtherSite('processCameras', path, second, { server });
  }
  const path = `${kzweb.cameraListURL}?${pairs({ s, output: 'json' })}`;
  const read = (reply: Reply): [Camera[], Information] => {
    const information = readInformation(reply);
    if (second && typeof second === 'object') Object.assign(second, information);
    return [createCameras(reply, (camera, entry) => camera.set(entry, server)), information];
  };
  return askForList(path, second, read, NO_CONFIGURATION);
}

/** Cameras that come across sites have no settings for text on video, and disabled ones no id. */
export const processCameras = createHandler((reply, { server }) => {
  const fill = (camera: Camera, entry: CameraEntry) => {
    const { i = 0, d = 0, p = 0, ctx = 0, name = '', ptz, state } = entry;
    const owner = server as ServerOrId; // as the call has left it
    if (state === 0 || state === 1) {
      camera.set(i, d, p, ctx, name, owner, Boolean(ptz), false, state === 0);
    } else if (state === 2) camera.set(-1, -1, -1, -1, name, owner, false, true, false);
  };
  return [createCameras(reply, fill), readInformation(reply)];
});

const createCameras = (reply: Reply, fill: (camera: Camera, entry: CameraEntry) => void): Camera[] =>
  listIn<CameraEntry>(reply, 'Cameras').map((entry) => {
    const camera = new kzweb.Camera();
    fill(camera, entry);
    return camera;
  });

const readInformation = ({ timezone }: Reply): Information =>
  typeof timezone === 'number' ? { timezone, osd: true } : { timezone: 0, osd: false };

/** Shows one frame after the other. The image itself tells what it shows, as `feedImage` says. */
export function viewFeed(
  element: string | HTMLElement,
  camera: Camera,
  height: number,
  width: number,
  quality: number,
): void {
  const place = typeof element === 'string' ? document.getElementById(element) : element;
  if (!place) return;
  awaitedSearches.delete(place);
  feedImage(place, camera.id, [width, height, quality], (...frame) => camera.pull(...frame));
}
