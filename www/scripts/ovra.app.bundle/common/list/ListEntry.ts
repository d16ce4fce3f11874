import type { ReactNode } from 'react';

/** A row of a list, with whatever fields its owner's `content` reads. The list never changes it. */
export type ListEntry<Fields extends object = object> = Fields & {
  /** Tells the row from the others of its list, and files whether it is open. */
  key: string;
  /** Gives the component that draws the row. It is a plain function, so it calls no hooks: the component may. */
  // A method, so that one list may hold rows of several kinds.
  content(entry: ListEntry<Fields>, listId: string, isExpanded: boolean, toggle: () => void): ReactNode;
  /** Shown below the row, one level deeper, while it is open. */
  children?: readonly ListEntry[];
};
