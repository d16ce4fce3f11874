import type { Wording } from '../types/Wording';

/** What a list can show, beside the items of one recorder, whose key is the choice then. */
export const ListTypes = { all: 'all', live: 'live', recent: 'recent', frequent: 'frequent' } as const;

/** An entry of a list's selection menu. */
export type ListOption = {
  /** What is stored when the entry is chosen. */
  key: string;
  display: Wording;
};

/** The entries that most lists have. */
export const ListItems = {
  all: { key: ListTypes.all, display: KZ.N_('All') },
  live: { key: ListTypes.live, display: KZ.N_('Live') },
  recent: { key: ListTypes.recent, display: KZ.N_('Recent') },
  frequent: { key: ListTypes.frequent, display: KZ.N_('Frequent') },
} as const satisfies Record<keyof typeof ListTypes, ListOption>;
