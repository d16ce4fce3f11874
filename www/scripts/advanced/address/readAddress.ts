import { isRecord } from '../core/values';
import { checkHash } from './checkHash';
import { decodeHash } from './encoding';
import type { NoScreen, Screen } from './Screen';

/**
 * Reads what stands behind the "#" of an address. Gives nothing for what can't be read, and for addresses of earlier versions:
 * `readOlderAddress` knows those.
 */
export function readAddress(written: string): Screen | NoScreen | undefined {
  const hash = decodeHash(withoutEscapes(written));
  return isRecord(hash) && 'm' in hash ? checkHash(hash) : undefined;
}

/** Programs that pass addresses on write "=" and the like as "%3D". */
export function withoutEscapes(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text; // a lone "%" stands in no address of ours
  }
}
