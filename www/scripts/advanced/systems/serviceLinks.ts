import type { SharedList } from '../state/state';
import type { ListLink } from './Link';

/** The links to what the web service lists, for whoever misses something there. */
export const serviceLinks: Partial<
  Record<
    SharedList | 'systems' | 'audioFormats' | 'exportFormats',
    Pick<ListLink<never>, 'join' | 'getShown' | 'isDoubted' | 'correct'>
  >
> = {};
