import { type Sort, sort } from '../core/types';
import { byName } from '../systems/order';

type Named = { readonly name: string };

/** Compares names in the order that the user has chosen for a section; without one, all are equal and stay as they are. */
export const inOrder =
  (order: Sort) =>
  (one: Named, other: Named): number => {
    if (order === sort.None) return 0;
    return order === sort.AtoZ ? byName(one, other) : byName(other, one);
  };
