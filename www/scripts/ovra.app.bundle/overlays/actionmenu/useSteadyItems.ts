import { steadyNow } from '@brinmoor/chain';
import { Children, cloneElement, isValidElement, type ReactElement, type ReactNode, useState } from 'react';
import { UxConstants } from '../../libs/UxConstants';
import type { ActionMenuItemProps } from './ActionMenuItem';

type Item = ReactElement<ActionMenuItemProps>;

type Place = {
  item: Item;
  /** When its action went, by `steadyNow`. */
  goneAt?: number;
};

const GONE = { onPress: undefined, onPressUp: undefined, onTap: undefined, disabled: true } as const;

/**
 * The actions of an open menu, each at the place where it was first seen, or else a finger that aims at one of them would meet
 * another. One that has gone is disabled. Once no finger can be on its way there any more, its place is free for the next action
 * that comes.
 *
 * @param children `ActionMenuItem`s
 */
export function useSteadyItems(children: ReactNode): readonly Item[] {
  const items = Children.toArray(children).filter(isValidElement<ActionMenuItemProps>);
  const [places, setPlaces] = useState<readonly Place[]>(() => items.map((item) => ({ item })));
  const steady = keepPlaces(places, items);
  const isSame = ({ item, goneAt }: Place, index: number) =>
    item.key === places[index]?.item.key && goneAt === places[index]?.goneAt;
  if (!steady.every(isSame)) setPlaces(steady);
  return steady.map(({ item, goneAt }) => (goneAt === undefined ? item : cloneElement(item, GONE)));
}

function keepPlaces(places: readonly Place[], items: readonly Item[]): readonly Place[] {
  const now = steadyNow();
  const steady = places.map((place): Place => {
    const item = items.find(({ key }) => key === place.item.key);
    return item ? { item } : { goneAt: now, ...place };
  });
  const isFree = ({ goneAt = now }: Place) => now - goneAt >= UxConstants.timeout.fast;
  for (const item of items.filter(({ key }) => !places.some((place) => place.item.key === key))) {
    const free = steady.findIndex(isFree);
    steady.splice(free < 0 ? steady.length : free, 1, { item });
  }
  return steady;
}
