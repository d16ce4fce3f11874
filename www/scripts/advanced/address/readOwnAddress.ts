import { isRecord } from '../core/values';
import { checkHash } from './checkHash';
import { decodeHash } from './encoding';
import type { NoScreen, Screen } from './Screen';

/** Reads what stands behind the "#" of an address, as this version writes it. Anything else is `foreign`. */
export function readOwnAddress(written: string): Screen | NoScreen | undefined | 'foreign' {
  if (written === '') return undefined;
  const hash = decodeHash(withoutEscapes(written));
  return isRecord(hash) && 'm' in hash ? checkHash(hash) : 'foreign';
}

/** Programs that pass addresses on write "=" and the like as "%3D". */
export function withoutEscapes(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text; // a lone "%" stands in no address of ours
  }
}
