import { isRecord } from '../core/values';
import { checkHash } from './checkHash';
import { decodeHash } from './encoding';
import { parseLegacyHash1, parseLegacyHash2 } from './legacyHashes';
import type { NoScreen, Screen } from './Screen';

/** Reads what stands behind the "#" of an address, whatever it is and however old. Gives nothing for what can't be read. */
export function readAddress(written: string): Screen | NoScreen | undefined {
  const text = withoutEscapes(written);
  const hash = decodeHash(text);
  if (isRecord(hash)) return checkHash('m' in hash ? hash : parseLegacyHash2(hash));
  const tokens = parseLegacyHash1(text);
  return tokens && checkHash(parseLegacyHash2(tokens));
}

/** Programs that pass addresses on write "=" and the like as "%3D". */
function withoutEscapes(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text; // a lone "%" stands in no address of ours
  }
}
