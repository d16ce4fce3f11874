import { PATIENCE, readJpeg, request } from '@brinmoor/renderer/parts';
import type { Camera } from '../../../api-v2/video/Camera';
import type { Search } from '../../../api-v2/video/Search';
import { publish, subscribe } from '../../core/bus';
import { dateString, timeString } from '../../core/dates';
import { _ } from '../../core/texts';
import { playState } from '../../core/types';
import { keyOf } from '../../items/keyOf';
import { showAlert } from '../../kit/modal/showAlert';
import { state } from '../../state/state';
import { holdSearch } from '../heldSearches';
import { findRestingTime, readTime } from './findRestingTime';
import { saveFile } from './saveFile';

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
    const source = keyOf(camera.sourceCamera);
    if (!search?.cameras.some(({ sourceCamera }) => keyOf(sourceCamera) === source)) return false;
    const isResting = state.playState === playState.pause;
    publish('changePlayState', playState.pause);
    return holdSearch(search, this.#saveFrom(search, camera, isResting));
  }

  async #saveFrom(search: Search, camera: Camera, isResting: boolean): Promise<boolean> {
    // Where the search rests, all is asked for at once: whatever the user does next comes after it, however slow the recorder is.
    const finding = isResting ? readTime(search) : findRestingTime(search);
    if (!isResting) await finding;
    const [time, picture] = await Promise.all([finding, this.#fetch(search, camera)]);
    if (!picture) return false;
    saveFile(picture, `${camera.name}-${dateString(time)}-${timeString(time)}.jpg`);
    return true;
  }

  async #fetch({ searchId }: Search, camera: Camera) {
    const address = camera.getDownloadFrame(`${camera.name}.jpg`, this.#quality, searchId);
    const options = { timeout: PATIENCE.silence, credentials: 'same-origin' } as const;
    return address ? request(address, options, readJpeg) : undefined;
  }
}
