import { administer } from '../admin/administer';
import { SerialProfileMarkerTypes } from '../head/serialTypes';
import type { ItemId } from '../ItemId';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { FontInfo } from './FontInfo';
import type {
  SerialProfileKeyword,
  SerialProfileLineMask,
  SerialProfileReplacement,
  SerialProfileRule,
} from './serialRecords';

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

  getKeywords(callback: Callback<[keywords: SerialProfileKeyword[]]>): void {
    administer(callback, (calls) => calls.getSerialKeywords(this, callback));
  }

  getLineMasks(callback: Callback<[masks: SerialProfileLineMask[]]>): void {
    administer(callback, (calls) => calls.getSerialLineMasks(this, callback));
  }

  getReplacements(callback: Callback<[replacements: SerialProfileReplacement[]]>): void {
    administer(callback, (calls) => calls.getSerialReplacements(this, callback));
  }

  getRules(callback: Callback<[rules: SerialProfileRule[]]>): void {
    administer(callback, (calls) => calls.getSerialRules(this, callback));
  }
}
