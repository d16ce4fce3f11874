import type { SearchItem } from '../../types/SearchItem';
import type { MetadataType } from './Metadata';

/** One row of the list of events: what one source has recorded for one reason, without a break. */
export type ListSearchEntry = {
  readonly instance: SearchItem;
  readonly activeFlag: MetadataType;
  readonly start: Date;
  readonly end: Date;
};
