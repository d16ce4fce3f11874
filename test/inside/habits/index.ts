/**
 * What real phones do otherwise than the browsers of tests. Each habit is a function that switches it on and gives the way to switch
 * it off. Tests take those that they are about; a journey has all that no page can do without on its platform.
 */
import { emptyUnseenCanvases } from './canvases';
import { tellNoTimeOfKeys } from './keys';
import { endWhereItRunsDry, tellNoTimeOfFrames } from './media';
import type { End } from './replace';
import { pressAsInSafari } from './safari';
import { composeLastWord, coverPageForField } from './softKeyboard';
import { loseSoundToCalls } from './sound';
import { translatePage } from './translator';

export const HABITS: Readonly<Record<'Android' | 'iOS', readonly (() => End)[]>> = {
  Android: [composeLastWord, coverPageForField, translatePage],
  iOS: [
    coverPageForField,
    emptyUnseenCanvases,
    endWhereItRunsDry,
    loseSoundToCalls,
    pressAsInSafari,
    tellNoTimeOfFrames,
    tellNoTimeOfKeys,
    translatePage,
  ],
};
