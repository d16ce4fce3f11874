import type * as KZWEB2 from '../../../api-v2';

/** What is to be heard: a device, live or as a search has found it. */
export class AudioRequestSource {
  constructor(
    readonly device: KZWEB2.AudioDevice,
    readonly search?: KZWEB2.Search,
  ) {}
}

export class AudioRequest {
  /** @param timeFn gives the time that is to be heard now, in milliseconds since 1970 */
  constructor(
    readonly source: AudioRequestSource,
    readonly timeFn: () => number = Date.now,
  ) {}
}
