/** What the events of a search can be sorted by. */
export const ListSearchSortOptions = {
  start: 'start',
  end: 'end',
  duration: 'duration',
  type: 'type',
} as const;

export type ListSearchSortOption = (typeof ListSearchSortOptions)[keyof typeof ListSearchSortOptions];
