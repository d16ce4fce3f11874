import { downloadUpdateStatusTypes } from '../head/serviceConfigTypes';
import type { Callback } from '../request/call';
import type { Service } from '../Service';
import type { RestartCallback } from '../service/restart';
import { administer } from './administer';

/** How far the download of an update is. */
export class ServiceUpdateDownloadStatus {
  /**
   * @param status one of `downloadUpdateStatusTypes`
   * @param currentFileSize the bytes that are there, of `totalFileSize`
   */
  constructor(
    readonly status: number = downloadUpdateStatusTypes.notStarted,
    readonly currentFileSize = 0,
    readonly totalFileSize = 0,
    readonly update: ServiceUpdate | null = null,
  ) {}
}

/**
 * A newer version that a web service offers of itself. It is downloaded first, then applied. Each operation takes the
 * administration token, and sends no POST to a web service on another site: `useGetRequest` is for those.
 */
export class ServiceUpdate {
  /**
   * @param updateUrl where the web service will get it
   * @param totalFileSize in bytes
   */
  constructor(
    readonly service: Service | null = null,
    readonly version = '',
    readonly updateUrl = '',
    readonly recommended = false,
    readonly totalFileSize = 0,
  ) {}

  /** Begins the download. `downloadUpdateStatus` tells when it has ended. */
  downloadUpdate(callback: Callback, authToken: string | null, useGetRequest = false): void {
    administer(callback, (calls) => calls.downloadUpdate(this, callback, authToken, useGetRequest));
  }

  downloadUpdateStatus(
    callback: Callback<[status: ServiceUpdateDownloadStatus]>,
    authToken: string | null,
  ): void {
    administer(callback, (calls) => calls.getDownloadStatus(this, callback, authToken));
  }

  /** Installs what was downloaded. Calls back when the web service is there again, half a minute later at least. */
  applyUpdate(callback: RestartCallback, authToken: string | null, useGetRequest = false): void {
    administer(callback, (calls) => calls.applyUpdate(this, callback, authToken, useGetRequest));
  }
}
