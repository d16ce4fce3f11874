import { getItemId, type SearchItem } from '../../types/SearchItem';
import type { MetadataTypes } from './Metadata';

/** Why something is listed. What was recorded without a reason is not. */
export type ListedType = (typeof MetadataTypes)['alarm' | 'motion'];

/** One row of the list of events: what one source has recorded for one reason, without a break. */
export type ListSearchEntry = {
  readonly instance: SearchItem;
  readonly activeFlag: ListedType;
  readonly start: Date;
  readonly end: Date;
};

export const getEntryId = ({ instance, activeFlag, start, end }: ListSearchEntry): string =>
  [getItemId(instance), activeFlag, start.getTime(), end.getTime()].join(' ');
