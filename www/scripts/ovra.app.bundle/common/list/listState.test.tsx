/*
 * Checks how lists match a filter text, how a tree is narrowed to what matches, and how rows open
 * while a text is typed. The first two are plain functions; the last is a hook that works through
 * the shared state container, so its test dispatches actions and reads the expanded rows back from
 * there.
 */
import { beforeEach, expect, test } from 'vitest';
import { render } from '../../../../../test/browser/render';
import { stateContainer } from '../../stores/container';
import { filterList, getExpandedListItems, toggleExpandListItems } from '../../stores/container/list';
import { resetAllData } from '../../utils/storage/container';
import { filterTree, matchesText, useExpandWhileFiltering } from './listState';

beforeEach(() => void stateContainer.dispatch(resetAllData()));

// The fields are joined by a space, so "gate north" is found across the two. The last two texts
// would match or throw if they were taken as patterns.
test.each([
  { text: 'GATE', matches: true },
  { text: 'gate north', matches: true },
  { text: 'g.te', matches: false },
  { text: '[', matches: false },
])('"$text" is found in "North Gate", "Northgate": $matches', ({ text, matches }) => {
  expect(matchesText(['North Gate', 'Northgate'], text)).toBe(matches);
});

// Plain lower-casing leaves a combining dot behind the "i", which would keep the text from being
// found.
test('"istanbul" finds "İstanbul"', () => {
  expect(matchesText(['İstanbul'], 'istanbul')).toBe(true);
});

type Folder = { name: string; children?: readonly Folder[] };

test('what matches keeps all that lies below it, and the rest stays for what matches', () => {
  const east = { name: 'East', children: [{ name: 'Gate' }, { name: 'Yard' }] };
  const west = { name: 'West Gate', children: [{ name: 'Yard' }] };
  const filter = (text: string) =>
    filterTree<Folder>(
      [{ name: 'Site', children: [east, west] }, { name: 'Yard' }],
      ({ name }) => name.includes(text),
      (folder, children) => ({ ...folder, children }),
    );
  // East is made anew with its Gate alone, while West Gate matches itself and keeps its Yard.
  expect(filter('Gate')).toEqual([
    { name: 'Site', children: [{ name: 'East', children: [{ name: 'Gate' }] }, west] },
  ]);
  expect(filter('Site')).toEqual([{ name: 'Site', children: [east, west] }]);
  expect(filter('Roof')).toEqual([]);
});

function Opener({ keys }: { keys: readonly string[] }) {
  useExpandWhileFiltering('doors', keys);
  return null;
}

test('a filter text opens rows, and leaves those alone that the user closes', () => {
  const open = () => Object.keys(getExpandedListItems(stateContainer.getState(), 'doors'));
  const { redraw } = render(<Opener keys={['a', 'b']} />);
  expect(open()).toEqual([]);
  stateContainer.dispatch(filterList('doors', 'gate'));
  redraw(<Opener keys={['a', 'b']} />);
  expect(open()).toEqual(['a', 'b']);

  stateContainer.dispatch(toggleExpandListItems('doors', ['a']));
  // The same keys in another order leave `known` as it is, so the effect doesn't run again and "a"
  // stays closed.
  redraw(<Opener keys={['b', 'a']} />);
  expect(open()).toEqual(['b']);
  // A new key makes another set, and all its rows are opened, "a" included.
  redraw(<Opener keys={['a', 'b', 'c']} />);
  expect(open().toSorted()).toEqual(['a', 'b', 'c']);
  stateContainer.dispatch(filterList('doors', ''));
  expect(open()).toHaveLength(3);
});
