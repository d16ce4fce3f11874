import { PATIENCE, readJpeg, request } from '@brinmoor/renderer/parts';
import type { Camera } from '../../../api-v2/video/Camera';
import type { Search } from '../../../api-v2/video/Search';
import { publish, subscribe } from '../../core/bus';
import { dateString, timeString } from '../../core/dates';
import { _ } from '../../core/texts';
import { playState } from '../../core/types';
import { isSaveable } from '../../items/isSaveable';
import { showAlert } from '../../kit/modal/showAlert';
import { getSearchClock } from '../../state/searched';
import { state } from '../../state/state';
import { holdSearch } from '../heldSearches';
import { saveFile } from './saveFile';
import { takePicture } from './takePicture';

/** Saves the picture that a search shows of a camera, under the camera's name and the time of the picture. */
export class ImageSaver {
  #quality = 0;

  constructor() {
    const note = (name: string, value: number) => {
      if (name === 'quality') this.#quality = value;
    };
    subscribe('rangeSelectorChanged', note);
    subscribe('rangeSelectorValue', note);
    publish('getRangeSelectorValue', 'quality');
    subscribe('startImageDownload', async (camera) => {
      const isSaved = await this.#save(camera).catch(() => false);
      if (!isSaved) showAlert(_('No image available at current position.'));
    });
  }

  async #save(camera: Camera): Promise<boolean> {
    const { search } = state;
    const clock = getSearchClock();
    if (!search || !isSaveable(camera, search)) return false;
    publish('changePlayState', playState.pause);
    const shown = camera.cloneCamera(); // a digital-PTZ view ends with its search, and its record then stands for the next one
    const taking = takePicture(search, (time) => this.#fetch(search, shown, time));
    const { time, picture } = await holdSearch(search, taking);
    if (!picture) return false;
    const zone = clock.isOfRecorder ? ` ${clock.zoneText(time)}` : '';
    saveFile(picture, `${camera.name}-${dateString(time, clock)}-${timeString(time, clock)}${zone}.jpg`);
    return true;
  }

  async #fetch(search: Search, camera: Camera, time?: Date) {
    const address = time
      ? search.getFrame(camera, time, 0, 0, this.#quality)
      : camera.getDownloadFrame(`${camera.name}.jpg`, this.#quality, search.searchId);
    return address ? request(address, { timeout: PATIENCE.silence }, readJpeg) : undefined;
  }
}
