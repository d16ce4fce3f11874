/*
 * Checks which entries remain for given permissions, and where the children of a forbidden heading
 * go.
 */
import { expect, test } from 'vitest';
import { Permission } from '../types/Permission';
import { Permissions } from '../types/Permissions';
import { filterEntries } from './filterEntries';
import type { NavEntry } from './NAV_STRUCTURE';

const { base, views, cameras } = Permission.live;
const entries: NavEntry[] = [
  { page: 'cameras', name: 'Cameras', permissions: cameras },
  {
    page: 'liveviews',
    name: 'Live',
    permissions: base,
    children: [{ page: 'views', name: 'Views', permissions: views }],
  },
  { page: 'configuration', name: 'Setup' },
];

/**
 * Writes the tree as one line. An empty list still counts as children, so such a heading reads
 * `Live()`, but an entry without a list just `Setup`.
 */
const outline = (shown: readonly NavEntry[]): string =>
  shown.map(({ name, children }) => (children ? `${name}(${outline(children)})` : name)).join(' ');

// In the third case `base` is missing, so 'Live' goes and 'Views' moves up between 'Cameras' and
// 'Setup'.
test.each([
  { what: 'some entries need no permission', flags: [], shown: 'Setup' },
  { what: 'all is allowed', flags: [base, views, cameras], shown: 'Cameras Live(Views) Setup' },
  { what: 'a child takes the place of its heading', flags: [views, cameras], shown: 'Cameras Views Setup' },
  { what: 'a heading stays without children', flags: [base], shown: 'Live() Setup' },
])('$what', ({ flags, shown }) => {
  expect(outline(filterEntries(entries, new Permissions(flags)))).toBe(shown);
});
