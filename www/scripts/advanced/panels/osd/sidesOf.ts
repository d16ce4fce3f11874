import { osdPosition } from '../../../api-v2/head/fonts';
import type { OsdPlace } from '../../core/messages';

const places: Readonly<Record<number, string>> = {
  [osdPosition.none]: 'none',
  [osdPosition.topLeft]: 'top-left',
  [osdPosition.topCenter]: 'top-center',
  [osdPosition.topRight]: 'top-right',
  [osdPosition.bottomLeft]: 'bottom-left',
  [osdPosition.bottomCenter]: 'bottom-center',
  [osdPosition.bottomRight]: 'bottom-right',
};

/** The sides at which a text stands, as classes of its bar; nothing for a code that is no place. */
export const sidesOf = (place: OsdPlace): string[] | undefined =>
  (typeof place === 'string' ? place : places[place])
    ?.split('-')
    .filter((side) => ['top', 'bottom', 'left', 'right'].includes(side));
