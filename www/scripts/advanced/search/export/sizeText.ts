/*
 * Scales a byte count down to a fitting unit and words it for display.
 */
import { numberText } from '../../core/numberText';
import { _, N_ } from '../../core/texts';

const UNITS = [N_('B'), N_('KB'), N_('MB'), N_('GB')];
const STEP = 1024;

/** Such as 4.77 MB, with two decimals at most. */
export function sizeText(bytes: number): string {
  let size = bytes;
  let unit = 0;
  // Exactly 1024 stays in its unit, and GB takes whatever is left.
  while (size > STEP && unit < UNITS.length - 1) {
    size /= STEP;
    unit++;
  }
  return `${numberText(size, { maximumFractionDigits: 2 })} ${_(UNITS[unit] ?? '')}`;
}
