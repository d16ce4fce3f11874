import { PATIENCE, readJpeg, request } from '@brinmoor/renderer/parts';
import { cameraFormats } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import type { Search } from '../../../api-v2/video/Search';
import { publish, subscribe } from '../../core/bus';
import { selectorBounds } from '../../core/limits';
import { _ } from '../../core/texts';
import { playState } from '../../core/types';
import { isSaveable } from '../../items/isSaveable';
import { showAlert } from '../../kit/modal/showAlert';
import { getSearchClock } from '../../state/searched';
import { state } from '../../state/state';
import { holdSearch } from '../heldSearches';
import { recordingName } from './recordingName';
import { saveFile } from './saveFile';
import { takePicture } from './takePicture';

const { jpeg } = cameraFormats;
const { maxValue: bestQuality } = selectorBounds.quality;

/**
 * Saves the picture that a search shows of a camera, under the camera's name and the time of the picture. However small the user
 * watches it, they save it as the camera has made it, where that can be had.
 */
export class ImageSaver {
  constructor() {
    subscribe('startImageDownload', async (camera) => {
      try {
        const isThere = await this.#save(camera);
        if (!isThere) showAlert(_('No image available at current position.'));
      } catch {
        showAlert(_('Loading has failed')); // without an answer, nobody may take it for a gap in the recordings
      }
    });
  }

  /** Tells whether there is a picture. Rejects where nobody knows. */
  async #save(camera: Camera): Promise<boolean> {
    const { search } = state;
    const clock = getSearchClock();
    if (!search || !isSaveable(camera, search)) return false;
    publish('changePlayState', playState.pause);
    const shown = camera.cloneCamera(); // a digital-PTZ view ends with its search, and its record then stands for the next one
    if (shown.formats.includes(jpeg)) shown.formats = [jpeg];
    const taking = takePicture(search, (time) => this.#fetch(search, shown, time));
    const { time, picture } = await holdSearch(search, taking);
    if (!picture) return false;
    await saveFile(picture, `${recordingName(camera, time, clock)}.jpg`);
    return true;
  }

  async #fetch(search: Search, camera: Camera, time?: Date) {
    const address = time
      ? search.getFrame(camera, time, 0, 0, bestQuality)
      : camera.getDownloadFrame(`${camera.name}.jpg`, bestQuality, search.searchId);
    return address
      ? request(address, { timeout: PATIENCE.silence, purpose: 'keeping' }, readJpeg)
      : undefined;
  }
}
