import { administer } from '../admin/administer';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ask, type Callback, confirmed, requireCallback } from '../request/call';
import { needed, numberOf, type Sent } from '../request/reading';
import { formatOsdInfo, toOsdRecord, toShortOsd } from '../util/osdInfo';
import type { Camera } from './Camera';
import { CameraOsdInfo } from './CameraOsdInfo';

/** Access to the settings that a camera has on its recorder. */
export class CameraConfig {
  #osdInfo: CameraOsdInfo | undefined;

  constructor(readonly camera: Camera) {
    if (!camera) throw new Error('Camera required');
  }

  /**
   * The camera's on-screen text. It is always the same record, so that whoever keeps it sees what is read later.
   * @param force whether to ask again although it is known
   */
  getOsdInfo(callback: Callback<[osdInfo: CameraOsdInfo, camera: Camera]>, force = false): void {
    requireCallback(callback);
    if (this.#osdInfo && !force) {
      callback(new ResponseStatus(true), this.#osdInfo, this.camera);
      return;
    }
    this.#ask(callback, ({ osdInfo }) => {
      const read = needed(formatOsdInfo)(osdInfo, 'osdInfo');
      this.#osdInfo = Object.assign(this.#osdInfo ?? new CameraOsdInfo(), read);
      Object.assign(this.camera.osd, toShortOsd(this.#osdInfo));
      return this.#osdInfo;
    });
  }

  /** Changes nothing here: what the recorder has made of it is read with `force`. */
  setOsdInfo(callback: Callback, osdInfo: CameraOsdInfo): void {
    requireCallback(callback);
    if (!osdInfo) throw new Error('CameraOsdInfo required');
    const record = toOsdRecord(osdInfo); // as it is now
    administer(callback, (calls) => calls.postSettings(this.camera, record, callback, () => []));
  }

  getAverageFrameSize(callback: Callback<[bytes: number, camera: Camera]>): void {
    requireCallback(callback);
    this.#ask(callback, ({ averageFrameSize }) => needed(numberOf)(averageFrameSize, 'averageFrameSize'));
  }

  #ask<Setting>(callback: Callback<[Setting, Camera]>, pick: (settings: Sent) => Setting): void {
    const { server, id } = this.camera;
    const data = { s: server.sessionId, camera: id };
    const read = ({ camera }: Sent): [Setting, Camera] => [pick((camera ?? {}) as Sent), this.camera];
    ask(server.service, { path: urls.camera, data }, callback, confirmed(read));
  }
}
