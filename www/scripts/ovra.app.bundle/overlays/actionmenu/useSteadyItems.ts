import { Children, cloneElement, isValidElement, type ReactElement, type ReactNode, useState } from 'react';
import type { ActionMenuItemProps } from './ActionMenuItem';

type Item = ReactElement<ActionMenuItemProps>;

const GONE = { onPress: undefined, onPressUp: undefined, onTap: undefined, disabled: true } as const;

/**
 * The actions of an open menu, each at the place where it was first seen, or else a finger that aims at one of them would meet
 * another. One that has gone is disabled, and its place is free for the next one that comes.
 *
 * @param children `ActionMenuItem`s
 */
export function useSteadyItems(children: ReactNode): readonly Item[] {
  const items = Children.toArray(children).filter(isValidElement<ActionMenuItemProps>);
  const [places, setPlaces] = useState<readonly Item[]>(items);
  const steady = keepPlaces(places, items);
  if (steady.some(({ key }, index) => key !== places[index]?.key)) setPlaces(steady);
  return steady.map((item) => (items.includes(item) ? item : cloneElement(item, GONE)));
}

function keepPlaces(places: readonly Item[], items: readonly Item[]): readonly Item[] {
  const steady = places.map((place) => items.find(({ key }) => key === place.key) ?? place);
  for (const item of items.filter((each) => !steady.includes(each))) {
    const free = steady.findIndex((place) => !items.includes(place));
    steady.splice(free < 0 ? steady.length : free, 1, item);
  }
  return steady;
}
