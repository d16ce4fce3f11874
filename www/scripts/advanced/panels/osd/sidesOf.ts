import { osdPosition } from '../../../api-v2/head/fonts';
import { positionTexts } from '../../../api-v2/util/osdInfo';
import type { OsdPlace } from '../../core/messages';

const places: Readonly<Record<number, string>> = { ...positionTexts, [osdPosition.none]: 'none' };

/** The sides at which a text stands, as classes of its bar; nothing for a code that is no place. */
export const sidesOf = (place: OsdPlace): string[] | undefined =>
  (typeof place === 'string' ? place : places[place])
    ?.split('-')
    .filter((side) => ['top', 'bottom', 'left', 'right'].includes(side));
