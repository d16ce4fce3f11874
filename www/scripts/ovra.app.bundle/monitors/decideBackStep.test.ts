/*
 * Runs decideBackStep over plain situations and compares the step it returns. The table has
 * nothing open, so page, previous page and rights decide; the last test starts with everything
 * open and closes one thing after another. Both go through decide, whose defaults others can
 * override.
 */
import { expect, test } from 'vitest';
import { type PageType, PageTypes } from '../libs/PageTypes';
import { Permission } from '../types/Permission';
import { Permissions } from '../types/Permissions';
import { type BackSituation, decideBackStep } from './decideBackStep';

const { live, cameras, configuration, search, searchSelection, serverAdd, serverStartPage, systemAlerts } =
  PageTypes;
const MAY = { live: [Permission.live.base], search: [Permission.search.base], nothing: [] };
type Right = keyof typeof MAY;

const decide = (
  currentPage: PageType,
  previousPage: PageType | undefined,
  may: Right,
  others?: Partial<BackSituation>,
) =>
  decideBackStep({
    isDrawerShown: false,
    isLayerOpen: false,
    isSelecting: false,
    isInFocus: false,
    isEditing: false,
    mayLeavePage: true,
    currentPage,
    previousPage,
    permissions: new Permissions(MAY[may]),
    ...others,
  });

// The root check comes before the previous page: configuration without the live right exits
// although search lies behind it, while with that right and no previous page it leads to live.
test.each<[current: PageType, previous: PageType | undefined, may: Right, outcome: string]>([
  [configuration, search, 'search', 'exitFromRoot'],
  [serverStartPage, live, 'live', 'exitFromRoot'],
  [live, undefined, 'live', 'exitFromBottom'],
  [search, undefined, 'search', 'exitFromBottom'],
  [configuration, undefined, 'live', live],
  [systemAlerts, cameras, 'nothing', cameras],
  [search, searchSelection, 'search', searchSelection],
  [systemAlerts, search, 'live', search],
  [searchSelection, search, 'search', search],
  [cameras, serverAdd, 'live', configuration],
  [cameras, serverStartPage, 'live', configuration],
  // The way back would lead to the page itself.
  [configuration, serverAdd, 'live', live],
])('from %s above %s, with the right to %s: %s', (current, previous, may, outcome) => {
  // An outcome that begins with "exit" is the kind of step itself, and anything else is the page
  // of a changePage step: cameras above serverAdd expects { kind: 'changePage', page:
  // configuration }.
  const expected = outcome.startsWith('exit') ? { kind: outcome } : { kind: 'changePage', page: outcome };
  expect(decide(current, previous, may)).toEqual(expected);
});

test('what lies open goes first, from the top down, and Escape stays on the page', () => {
  const situation = {
    isDrawerShown: true,
    isLayerOpen: true,
    isSelecting: true,
    isInFocus: true,
    isEditing: true,
    mayLeavePage: false,
  };
  // Object.keys keeps the order of the literal, so the properties must stand in the order in which
  // decideBackStep checks them. Each pass decides first and closes afterwards. mayLeavePage is
  // false from the start, which makes the sixth step 'stay'.
  const steps = Object.keys(situation).map((closed) => {
    const { kind } = decide(live, undefined, 'live', situation);
    Object.assign(situation, { [closed]: false });
    return kind;
  });
  expect(steps).toEqual(['closeDrawer', 'leaveToLayer', 'endSelection', 'closeFocus', 'endEditing', 'stay']);
});
