import { type End, replace } from './replace';

/** iPhones and iPads don't say when a key went down or up. */
export const tellNoTimeOfKeys = (): End => replace(KeyboardEvent.prototype, 'timeStamp', { get: () => 0 });
