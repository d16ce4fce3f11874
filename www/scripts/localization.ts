import { Localization } from '@brinmoor/localization';

/** Speaks English until a language is set. */
export const localization = new Localization();
