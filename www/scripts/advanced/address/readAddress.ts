import { isRecord } from '../core/values';
import { checkHash } from './checkHash';
import { decodeHash } from './encoding';
import { parseLegacyHash1, parseLegacyHash2 } from './legacyHashes';
import { readOwnAddress, withoutEscapes } from './readOwnAddress';
import type { NoScreen, Screen } from './Screen';

/** Reads what stands behind the "#" of an address, whatever it is and however old. Gives nothing for what can't be read. */
export function readAddress(written: string): Screen | NoScreen | undefined {
  const own = readOwnAddress(written);
  if (own !== 'foreign') return own;
  const text = withoutEscapes(written);
  const hash = decodeHash(text);
  const fields = isRecord(hash) ? hash : parseLegacyHash1(text);
  return fields && checkHash(parseLegacyHash2(fields));
}
