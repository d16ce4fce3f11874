/*
 * Offers at most one other version and plays its download by the clock. Nothing is transferred and
 * no timer runs: starting a download notes the version and the time, and progress is worked out
 * anew whenever it is asked for. Installing requires that this progress is complete. Each request
 * that names a version first has to match the one on offer, or it is refused.
 */
import { clamp } from 'es-toolkit';
import { downloadUpdateStatusTypes } from '../../www/scripts/api-v2/head/serviceConfigTypes';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';
import type { Maintenance } from '../steering';

const { notStarted, downloading, completed, error } = downloadUpdateStatusTypes;

/** In bytes. */
const SIZE = 48 * 2 ** 20;

/** Milliseconds. */
const DOWNLOAD_TIME = 4_000;

/** The newer version that a web service can make of itself. It only pretends to download it. */
export class Updates {
  /**
   * There is room for one download, so starting again begins from zero.
   */
  #download: { version: string; beganAt: number } | undefined;

  constructor(
    private readonly site: Pick<Site, 'version' | 'availableVersion'>,
    private readonly maintenance: Maintenance,
  ) {}

  list() {
    const { version, availableVersion } = this.site;
    // With nothing on offer, #find refuses every version, and so do the methods that rely on it.
    if (availableVersion === version) return [];
    const link = `https://updates.example.test/web-service-${availableVersion}.bin`;
    return [{ version: availableVersion, link, update_type: 'Recommended', total_file_size: SIZE }];
  }

  download(version: string | null): void {
    this.#download = { version: this.#find(version), beganAt: Date.now() };
  }

  /** How far the download is. */
  describe(version: string | null) {
    const reply = (status: number, part: number) => ({
      status,
      current_file_size: Math.round(part * SIZE),
      total_file_size: SIZE,
    });
    if (this.#download?.version !== this.#find(version)) return reply(notStarted, 0);
    const { downloadTime = DOWNLOAD_TIME, failsDownloads } = this.maintenance;
    // With 4000 milliseconds in all, asking after 1000 gives 0.25, which is 12582912 of 50331648
    // bytes. A failing download halts at 0.5, reached after 2000, and that exact value is what
    // tells the error from progress below.
    const part = clamp((Date.now() - this.#download.beganAt) / downloadTime, 0, failsDownloads ? 0.5 : 1);
    if (part === 1) return reply(completed, part);
    return reply(failsDownloads && part === 0.5 ? error : downloading, part);
  }

  /** From the next restart on, this is the web service's version. */
  install(version: string | null): void {
    if (this.describe(version).status !== completed) throw new Refusal('The update has not been downloaded.');
    this.site.version = this.#find(version);
    this.#download = undefined;
  }

  #find(version: string | null): string {
    const update = this.list().find((offered) => offered.version === version);
    if (!update) throw new Refusal('There is no such update.');
    return update.version;
  }
}
