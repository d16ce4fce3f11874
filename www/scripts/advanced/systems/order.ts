import type { RecorderMap } from '../../api-v2/video/RecorderMap';

const collator = new Intl.Collator(undefined, { sensitivity: 'accent' });

/** Orders by name, whatever the case. */
export const byName = (one: { name: string }, other: { name: string }): number =>
  collator.compare(one.name, other.name);

/** Orders maps by name, each one behind the map that it belongs to. */
export function sortMaps(maps: readonly RecorderMap[]): RecorderMap[] {
  const names = new Map(maps.map(({ id, name }) => [`${id}`, name]));
  const sortNameOf = ({ parentId, name }: RecorderMap) => {
    const parent = `${parentId}` === '0' ? undefined : names.get(`${parentId}`);
    return `${parent ?? ''}${name}`.toLowerCase();
  };
  const sortNames = new Map(maps.map((map) => [map, sortNameOf(map)]));
  const nameOf = (map: RecorderMap) => sortNames.get(map) ?? '';
  return maps.toSorted((one, other) =>
    nameOf(one) < nameOf(other) ? -1 : Number(nameOf(one) > nameOf(other)),
  );
}
