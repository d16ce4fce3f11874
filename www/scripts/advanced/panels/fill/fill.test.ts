/*
 * Checks what the three fillers and `listFrom` choose for the panels. Each test builds a small
 * site with `createSite` and writes the panels as a string, one letter for each and "." for an
 * empty one. `read` turns such a string into items for the filler, and the result comes back as a
 * string to compare. `apply` lays the filling over what was held, while `write` shows the filling
 * alone, so there a panel left as it is reads ".".
 */
import { expect, onTestFinished, test } from 'vitest';
import { groupItemTypes, mapItemTypes } from '../../../api-v2/head/itemTypes';
import { accessLevelType } from '../../../api-v2/head/permissionTables';
import { LiveUserPermissions, UserPermissions } from '../../../api-v2/permissions/UserPermissions';
import { Camera } from '../../../api-v2/video/Camera';
import { Group, GroupItemInfo } from '../../../api-v2/video/Group';
import { MapItemInfo } from '../../../api-v2/video/mapItems';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { addSystem } from '../../address/testing/addSystem';
import type { PanelItem } from '../../core/records';
import { state } from '../../state/state';
import type { Filling, Held } from './Filling';
import { fillWithCameras } from './fillWithCameras';
import { fillWithGroups, listFrom } from './fillWithGroups';
import { fillWithMap } from './fillWithMap';

/** Items by one letter each: cameras "A" to "F", "a" to "f" for digital-PTZ views of them, maps "M", "N" and "K" below "M". */
function createSite() {
  // The character code serves as the camera's id, so "A" is camera 65. `infoOf` derives the same
  // id for members of maps and groups, which is how they find their camera.
  const ids = [...'ABCDEF'].map((letter) => letter.charCodeAt(0));
  const { server, cameras } = addSystem('1', { cameras: ids, isLoggedIn: true });
  server.userPermissions = new UserPermissions(
    Object.assign(new LiveUserPermissions(), { base: true, cameras: true, groups: true, maps: true }),
    undefined,
    undefined,
    accessLevelType.liveOnly,
  );
  const infoOf = (id: string) => ({ id: `${id.charCodeAt(0)}`, of: server.sessionId });
  // Of these six only B, K and A may come out, in this order: the tests expect "MBKA", without the
  // soft trigger, the map N, whose parent is not M, and the id 404, which no camera has.
  const onMap = [
    new MapItemInfo(infoOf('B').id, infoOf('B').of, mapItemTypes.camera),
    new MapItemInfo('9', server.sessionId, mapItemTypes.softTrigger),
    new MapItemInfo('K', '', mapItemTypes.group),
    new MapItemInfo('N', '', mapItemTypes.group), // a link to a map that lies elsewhere
    new MapItemInfo(infoOf('A').id, infoOf('A').of, mapItemTypes.camera),
    new MapItemInfo('404', server.sessionId, mapItemTypes.camera),
  ];
  const maps = [
    new RecorderMap(null, 'M', server, '0', 'M', '', onMap),
    new RecorderMap(null, 'K', server, 'M', 'K'),
    new RecorderMap(null, 'N', server, '0', 'N'),
  ];
  state.maps = maps;
  // `state` is shared by all tests, so the maps must not outlast the one that set them.
  onTestFinished(() => {
    state.maps = [];
  });

  const items = new Map<string, PanelItem>();
  for (const map of maps) items.set(map.name, map);
  for (const camera of cameras) {
    const letter = String.fromCharCode(Number(camera.id));
    camera.video = true;
    items.set(letter, camera);
    items.set(letter.toLowerCase(), Object.assign(camera.cloneCamera(), { id: `view ${letter}` }));
  }
  // Compares by identity, so a view and its camera give different letters; -1 and undefined both
  // become ".".
  const nameOf = (item: PanelItem | -1 | undefined) =>
    [...items].find(([, known]) => known === item)?.[0] ?? '.';
  const read = (text: string): Held => [...text].map((letter) => items.get(letter) ?? -1);
  const createGroup = (name: string, letters: string) =>
    new Group(
      name,
      name,
      '',
      0,
      [...letters].map(
        (letter) => new GroupItemInfo(infoOf(letter).id, infoOf(letter).of, groupItemTypes.camera),
      ),
    );
  return {
    cameras,
    maps,
    read,
    createGroup,
    /** What the panels show when the filling is done. */
    apply: (held: string, filling: Filling) =>
      read(held)
        .map((item, panel) => nameOf(filling[panel] ?? item))
        .join(''),
    /** Only what is sent to the panels. */
    write: (filling: Filling) => filling.map(nameOf).join(''),
  };
}

// With six cameras, a full "ABCD" starts at position 0 and moves on by 4, to E, and wraps round
// after F. From "EFAB" it is 4 + 4 = 8, less 6, so C. Around a map the list is cut to one camera
// fewer than there are panels.
test.each([
  { what: 'a full layout pages on', before: 'ABCD', held: 'ABCD', shown: 'EFAB' },
  { what: 'and once more', before: 'EFAB', held: 'EFAB', shown: 'CDEF' },
  { what: 'a larger one goes on from its first camera', before: 'C', held: 'C...', shown: 'CDEF' },
  { what: 'a smaller one keeps it', before: '.DEF', held: '.', shown: 'D' },
  { what: 'an empty panel is filled in place', before: 'AB.D', held: 'AB.D', shown: 'ABCD' },
  { what: 'a digital-PTZ view stands for its camera', before: 'Ab.D', held: 'Ab.D', shown: 'AbCD' },
  { what: 'and pages on like it', before: 'aBCD', held: 'aBCD', shown: 'EFAB' },
  { what: 'nothing begins with the first camera', before: '.', held: '....', shown: 'ABCD' },
  { what: 'no camera comes twice', before: 'A', held: 'A.......', shown: 'ABCDEF..' },
  { what: 'a map keeps its panel', before: 'MBCD', held: 'MBCD', shown: 'MABC' },
  { what: 'also where it is not the first', before: '.M', held: '.M..', shown: 'AMBC' },
])('cameras: $what', ({ before, held, shown }) => {
  const { cameras, read, apply } = createSite();
  expect(apply(held, fillWithCameras(read(before), read(held), cameras))).toBe(shown);
});

// The list is B to F here. In "ABCD" the first listed camera is B, in panel 1 at position 0, so
// the next page starts at 0 + 4 - 1 = 3, which is E. With "A" alone nothing is listed, and the
// list starts over at B.
test.each([
  { before: 'ABCD', shown: 'EFBC' },
  { before: 'A', shown: 'B' },
])('a camera that has lost its video does not keep $before from paging on', ({ before, shown }) => {
  const { cameras, read, apply } = createSite();
  expect(apply(before, fillWithCameras(read(before), read(before), cameras.slice(1)))).toBe(shown);
});

// Uses `write`, since `apply` would hide whether A was sent again to a panel that already has it.
test('a panel that shows its camera already, or a view of it, is left alone', () => {
  const { cameras, read, write } = createSite();
  expect(write(fillWithCameras(read('Ab.'), read('Ab.'), cameras))).toBe('..C');
});

// K has nothing on it, so "KBKA" is K in the first panel and the old items in the others, which
// got no entry.
test.each([
  { what: 'the same layout brings the next map', before: 'MBKA', held: 'MBKA', shown: 'KBKA' },
  {
    what: 'and after the last one the first, with what is on it',
    before: 'NCDE',
    held: 'NCDE',
    shown: 'MBKA',
  },
  { what: 'a larger layout shows more of its map', before: 'MB', held: 'MB...', shown: 'MBKA.' },
  { what: 'or the first map, where there was none', before: '.', held: '....', shown: 'MBKA' },
  { what: 'a camera in the first panel stays', before: 'C', held: 'C..', shown: 'C..' },
  { what: 'a smaller layout keeps its map', before: 'MBKA', held: 'MB', shown: 'MB' },
  { what: 'and gets one for a camera', before: 'CDEF', held: 'CD', shown: 'MB' },
])('maps: $what', ({ before, held, shown }) => {
  const { maps, read, apply } = createSite();
  expect(apply(held, fillWithMap(read(before), read(held), maps))).toBe(shown);
});

// In the last case the cameras in a row are A, B, A, C. The page "AC" is found at position 2, so
// the next one starts at 4, which wraps to 0. Going by the first camera alone would find A at 0
// and bring "AC" again, without end.
test.each([
  { what: 'a page is followed by the next', before: 'ABCD', held: 'ABCD', shown: 'EFAB' },
  { what: 'other cameras begin again with the first of them', before: 'ACBD', held: 'ACBD', shown: 'ABCD' },
  { what: 'a larger layout goes on from its first camera', before: 'CD', held: 'CD..', shown: 'CDEF' },
  { what: 'a smaller one stays as it is', before: 'CDEF', held: 'CD', shown: 'CD' },
  {
    what: 'a camera in two groups does not stop the round',
    groups: ['AB', 'AC'],
    before: 'AC',
    held: 'AC',
    shown: 'AB',
  },
])('groups: $what', ({ groups = ['ABC', 'DEF'], before, held, shown }) => {
  const { createGroup, read, apply } = createSite();
  const listed = groups.map((letters) => createGroup(letters, letters));
  expect(apply(held, fillWithGroups(read(before), read(held), listed))).toBe(shown);
});

// From D on, group two gives D and E, then come F, A and B, and at last C, which lies before the
// item.
test('a group is shown from one item on, then the groups behind it, and never what its section hides', () => {
  const { createGroup, read, cameras, write } = createSite();
  const groups = [createGroup('one', 'AB'), createGroup('two', 'CDE'), createGroup('three', 'F')];
  const [, two] = groups;
  const listed = (letter: number) => {
    const item = two?.items[letter];
    return two && item ? write(listFrom(groups, two, item).map(({ camera }) => camera)) : undefined;
  };
  expect(listed(1)).toBe('DEFABC');
  const [hidden] = read('E');
  // `read` hands out the site's own camera, so the change reaches the one that the group's member
  // is resolved to.
  if (hidden instanceof Camera) hidden.disabled = true;
  expect(listed(1)).toBe('DFABC');
  const [{ server } = {}] = cameras;
  if (server?.userPermissions?.livePermissions) server.userPermissions.livePermissions.groups = false;
  expect(listed(1)).toBe('');
});
