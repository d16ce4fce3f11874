import { numberText as numberTextIn } from '@brinmoor/localization/numberText';

/** A number in the user's language, where a comma may stand before decimals. */
export const numberText = (number: number, options?: Intl.NumberFormatOptions): string =>
  numberTextIn(number, globalThis.KZ?.localization?.lang, options);
