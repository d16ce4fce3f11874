import type { FontInfo } from '../head/fonts';
import { SerialProfileMarkerTypes } from '../head/serialTypes';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

/** Which parts of a serial profile tell capital letters from small ones. */
export class SerialCaseSensitivity {
  constructor(
    readonly transmissionMarkers = false,
    readonly keywords = false,
    readonly masks = false,
    readonly replacements = false,
    readonly rules = false,
  ) {}
}

/** The texts that start and end a transmission. */
export class SerialProfileMarkers {
  constructor(
    readonly type: number = SerialProfileMarkerTypes.Standard,
    readonly start = '',
    readonly end = '',
  ) {}
}

/** How a recorder reads, keeps and shows serial text. */
export class SerialProfile {
  /** @param retention how long the text is kept, in seconds */
  constructor(
    readonly server: Server,
    readonly id: ItemId,
    readonly name: string,
    readonly fontInfo: FontInfo,
    readonly caseSensitivity: SerialCaseSensitivity,
    readonly markers: SerialProfileMarkers,
    readonly retention = 87_840,
  ) {}
}
