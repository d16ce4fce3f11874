/*
 * Renders the frame of the client once into a real browser page, wires it up, and tests the shell
 * around the panels: tool bar, side bars, left column and window size. The tests act by bus
 * messages, clicks and viewport changes, and check what is published, seen or measured. The
 * widgets, the bus and the state are shared, so a test that leaves something behind which
 * beforeEach does not reset puts it back with onTestFinished, or the tests after it set their own.
 * Messages are noted from the call of note() on, which is why it comes after the preparing steps.
 */
import { render } from 'lit-html';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import * as KZWEB2 from '../../api-v2';
import { accessLevelType } from '../../api-v2/head/permissionTables';
import { publish, subscribe } from '../core/bus';
import { layouts } from '../core/layouts';
import type { MessageArguments, MessageName } from '../core/messages';
import type { SystemRecord } from '../core/records';
import { mode, type Sidebar, sidebar } from '../core/types';
import { frame } from '../frame';
import { state } from '../state/state';
import { wireUp } from '../wireUp';

// The widgets live as long as the page, so all tests share them, and each begins on the list of systems.
await page.viewport(1000, 700);
const place = document.createElement('div');
place.id = 'client';
// Visibility and measured widths exist only for elements that are in the document.
document.body.append(place);
render(frame(), place);
wireUp();

// The list is emptied in place, so whoever holds the array sees that too. The mode comes before
// the section, because each mode keeps a section of its own.
beforeEach(() => {
  state.serversInfo.length = 0;
  publish('modeChange', mode.configuration);
  publish('changeSideBar', sidebar.cameras);
});

const get = <Kind extends HTMLElement>(id: string) => document.getElementById(id) as Kind;
const isSeen = (id: string) => get(id).checkVisibility();

/** Notes what is published from now on, for the running test. */
function note<Name extends MessageName>(...names: Name[]) {
  const noted: [Name, ...MessageArguments<Name>][] = [];
  // The bus outlives the test, so one signal ends all of these subscriptions with it.
  const controller = new AbortController();
  onTestFinished(() => controller.abort());
  for (const name of names) subscribe(name, (...args) => noted.push([name, ...args]), controller.signal);
  return noted;
}

/** A loaded system whose user may see these sections in live mode, and search or not. */
function addSystem(live: readonly Sidebar[] | undefined, maySearch = false): SystemRecord {
  // The id is the place in the list counted from one, so the second system added in a test is '2'.
  // Tests rely on that when they publish serverLoaded with a literal id.
  const server = new KZWEB2.Server(new KZWEB2.Service(''), 'Depot', `${state.serversInfo.length + 1}`);
  // With undefined, the system is loaded but has neither permissions nor a session set here. An
  // empty list is different: it grants the base of live mode without any section.
  if (live) {
    const livePermissions = Object.assign(new KZWEB2.LiveUserPermissions(), { base: true });
    for (const section of live) livePermissions[section] = true;
    const searchPermissions = Object.assign(new KZWEB2.SearchUserPermissions(), {
      base: maySearch,
      cameras: maySearch,
    });
    const level = accessLevelType.liveAndSearch;
    server.userPermissions = new KZWEB2.UserPermissions(livePermissions, searchPermissions, undefined, level);
    server.username = 'admin';
    server.sessionId = 'session';
  }
  const instance = { server, cameras: [], devices: [], audio: [], triggers: [], loaded: true };
  const flags = { loginFailed: false, loginError: false, loginCanceled: false, configError: false };
  // The state holds the same record that is returned, so a test can still add triggers or change
  // the loaded flag afterwards.
  state.serversInfo.push({ instance, ...flags });
  return instance;
}

/** The soft trigger of a loaded system. */
function addHorn(): KZWEB2.Trigger {
  const { server, triggers } = addSystem(['cameras']);
  const horn = new KZWEB2.Trigger(server, '1', 'Horn');
  triggers.push(horn);
  // The trigger is in the list before this message, so that those who read the list on hearing it
  // find the horn.
  publish('serverLoaded', server.id, true);
  return horn;
}

// Text without a number ends at 7, the numbers 12 and 0 are brought to the bounds 10 and 1, and of
// ' 5 or so' the leading number counts.
test.each([
  { typed: 'abc', value: 7 },
  { typed: '12', value: 10 },
  { typed: '0', value: 1 },
  { typed: ' 5 or so', value: 5 },
])('a quality of $typed is taken as $value', async ({ typed, value }) => {
  publish('modeChange', mode.live);
  const changes = note('rangeSelectorChanged');
  await userEvent.fill(get('Quality'), typed);
  // Leaving the field commits what was typed. Exactly one message is expected, so typing itself
  // must announce nothing.
  await userEvent.tab();
  expect(changes).toEqual([['rangeSelectorChanged', 'quality', value]]);
  expect(get<HTMLInputElement>('Quality').value).toBe(`${value}`);
});

test('the size goes down in steps, never past a bound, also from a value between the steps', async () => {
  publish('modeChange', mode.live);
  // A step is ten. From 95, a step up would pass the bound, so the click on SizeInc announces
  // nothing, and SizeDec leads to 85.
  publish('setRangeSelector', 'size', 95);
  const changes = note('rangeSelectorChanged', 'rangeSelectorValue');
  await userEvent.click(get('SizeInc'));
  await userEvent.click(get('SizeDec'));
  // The answer is published before this call returns, hence no wait before the check.
  publish('getRangeSelectorValue', 'size');
  expect(changes).toEqual([
    ['rangeSelectorChanged', 'size', 85],
    ['rangeSelectorValue', 'size', 85],
  ]);
});

test.each([
  {
    to: () => publish('changeSideBar', sidebar.maps),
    shown: ['SpecButtons', 'softTriggers'],
    hidden: ['SearchButtons'],
  },
  {
    to: () => publish('changeSideBar', sidebar.views),
    shown: ['softTriggers', 'SizeSpan'],
    hidden: ['SpecButtons'],
  },
  {
    to: () => publish('modeChange', mode.search),
    shown: ['SearchButtons', 'SearchModeButtons', 'softTriggers'],
    hidden: ['SpecButtons', 'ThumbnailSpecButtons'],
  },
  {
    to: () => {
      publish('searchModeChange', 'thumbnail'); // only remembered, outside of a search
      expect(isSeen('SpecButtons')).toBe(true);
      publish('modeChange', mode.search);
    },
    shown: ['SearchModeButtons'],
    hidden: ['SearchButtons'],
  },
  {
    to: () => publish('modeChange', mode.configuration),
    shown: ['ModeButtons', 'Logo', 'hideShowNav', 'softTriggers'],
    hidden: ['SizeSpan', 'ptzControls'],
  },
])('the tool bar shows $shown and hides $hidden', ({ to, shown, hidden }) => {
  // The kind of search outlasts the test, and beforeEach does not touch it.
  onTestFinished(() => publish('searchModeChange', 'timeline'));
  addHorn();
  publish('modeChange', mode.live);
  // Each case starts from live mode with a loaded horn, so what differs afterwards comes from this
  // one step.
  to();
  // Filtering down to an empty list makes a failure name the ids that are wrong.
  expect([...shown, 'ModeButtons'].filter((id) => !isSeen(id))).toEqual([]);
  expect(hidden.filter(isSeen)).toEqual([]);
});

test.each([
  { id: 'layout4', asks: 'changePanelLayout' },
  { id: 'softTriggers', asks: 'showSoftTriggersDialog' },
  { id: 'hideShowNav', asks: 'toggleLeftNav' },
] as const)(
  'a double click on $id asks for one change, and another click for the next',
  async ({ id, asks }) => {
    addHorn();
    publish('modeChange', mode.live);
    // hideDialog is noted as well, so that the second half of a double click can't close unnoticed
    // what the first half has opened.
    const asked = note(asks, 'hideDialog');
    await userEvent.dblClick(get(id));
    expect(asked.map(([name]) => name)).toEqual([asks]);
    get(id).click(); // by no pointer, which would look for the name that the button has just lost
    // Only the count matters here, since the next change may be told by either of the two noted
    // names.
    expect(asked).toHaveLength(2);
  },
);

test('what one system does not say of permissions takes nothing from the others', () => {
  addSystem(undefined);
  addSystem(['groups', 'views']);
  // This third system is the only one that grants search.
  addSystem([], true);
  publish('serverLoaded', '2', true);
  expect(['live', 'search', 'configuration'].filter(isSeen)).toEqual(['live', 'search', 'configuration']);

  // Without the third system, nobody grants search: the second denies it, and the silence of the
  // first does not count as a yes. The message makes the shell look at the permissions again.
  state.serversInfo.pop();
  publish('serverLoaded', '2', true);
  expect(isSeen('search')).toBe(false);
});

test('live mode begins with a section that the user may see, and each mode comes back with its own', () => {
  const system = addSystem(['groups', 'views'], true);
  publish('modeChange', mode.live);
  expect(['sideBar1', 'sideBar2', 'sideBar3', 'sideBar4'].filter(isSeen)).toEqual(['sideBar2', 'sideBar4']);
  expect(get('leftNavBanner').textContent).toContain('Live Groups');

  // Views is chosen in live mode only. Search must still show its own section, and live mode must
  // find Views again on the way back.
  get('sideBar4').click();
  publish('modeChange', mode.search);
  expect(get('leftNavBanner').textContent).toContain('Search Cameras');
  publish('modeChange', mode.live);
  expect(get('leftNavBanner').textContent).toContain('Live Views');

  // Who logs in while the page is in live mode gets the buttons at once.
  system.loaded = false;
  publish('serverLoggedOut', system);
  expect(isSeen('sideBar4')).toBe(false);
  system.loaded = true;
  publish('serverLoaded', system.server.id, true);
  expect(isSeen('sideBar4')).toBe(true);
});

test('a section asks for the next order only once it has taken the last one', () => {
  addSystem(['cameras'], true);
  publish('modeChange', mode.search);
  publish('sideBarChange', sidebar.views); // which nobody sorts there
  // This runs while the page is still in search mode, so it puts back the section of that mode,
  // which beforeEach would not reach.
  onTestFinished(() => publish('sideBarChange', sidebar.cameras));
  const asked = note('sortSidebarSection');
  const click = () => get('leftNavBanner').click();
  click();
  click();
  // The test itself gives the answer that a sorted section would give. Two clicks without an
  // answer both ask for order 1; after the answer for 1, the third click asks for 2.
  publish('sidebarSectionSorted', mode.search, sidebar.views, 1);
  click();
  expect(asked.map(([, , , order]) => order)).toEqual([1, 1, 2]);
});

test('a change to live pauses what is shown, plays it on, and writes the texts of all panels anew', () => {
  publish('modeChange', mode.live);
  // This layout has four panels, which is why showOsd is expected for 0 to 3 below.
  publish('changePanelLayout', layouts[1] as KZWEB2.Layout);
  publish('modeChange', mode.configuration);
  const noted = note('changePlayState', 'modeChange', 'showOsd');
  publish('modeChange', mode.live);
  expect(noted).toEqual([
    ['changePlayState', 'pause'],
    ['modeChange', 'live'],
    ['changePlayState', 'play'],
    ...[0, 1, 2, 3].map((panel) => ['showOsd', panel]),
    ['modeChange', 'live'], // the one that has set this going reaches who subscribed later
  ]);
});

test('the column comes back as wide as it was, and the configuration begins with it', async () => {
  publish('modeChange', mode.live);
  publish('changeLeftNavSize', 200);
  const noted = note('leftNavSizeChange');

  publish('toggleLeftNav', false, false);
  // The third item of the message tells whether the width is to be stored: false here, as the
  // toggle message said so, and undefined after a press on the button, which counts as the user's
  // choice.
  await expect.poll(() => noted.at(-1)).toEqual(['leftNavSizeChange', 0, false]);
  expect(isSeen('Left')).toBe(false);
  get('hideShowNav').click();
  await expect.poll(() => noted.at(-1)).toEqual(['leftNavSizeChange', 200, undefined]);

  get('hideShowNav').click();
  await expect.poll(() => noted.at(-1)?.[1]).toBe(0);
  // The column was closed in live mode, yet the configuration opens it, at the 200 it had before
  // and not at 0.
  publish('modeChange', mode.configuration);
  expect(isSeen('Left')).toBe(true);
  await expect.poll(() => noted.at(-1)?.[1]).toBe(200);
  // The configuration only begins with the column; the button can still close it there.
  get('hideShowNav').click();
  expect(isSeen('Left')).toBe(false);
});

test('only where there are panels, black lies around them, and the frame rate shows', () => {
  const look = () => [isSeen('notify'), getComputedStyle(get('Right')).backgroundColor];
  publish('modeChange', mode.live);
  expect(look()).toEqual([true, 'rgb(0, 0, 0)']);
  publish('modeChange', mode.configuration);
  // This is how getComputedStyle reports a transparent background, so no black is left.
  expect(look()).toEqual([false, 'rgba(0, 0, 0, 0)']);
});

test('a window that is being resized announces its size on the way, and once it has come to rest', async () => {
  const noted = note('windowResized');
  // Eleven events in a row stay silent and the twelfth announces at once. The loop leaves no pause
  // in which the window could count as resting. The thirteenth event is too early for another
  // count of twelve, so the second message can only come from the rest.
  for (let event = 0; event < 11; event++) window.dispatchEvent(new Event('resize'));
  expect(noted).toEqual([]);
  window.dispatchEvent(new Event('resize'));
  expect(noted).toHaveLength(1);
  window.dispatchEvent(new Event('resize'));
  await expect.poll(() => noted).toHaveLength(2);
});

test.each([
  { width: 1440, words: 'in English', kind: 'timeline', areSeen: true },
  { width: 1440, words: 'in English', kind: 'thumbnail', areSeen: false },
  { width: 1440, words: 'as long as in Russian', kind: 'timeline', areSeen: false },
  { width: 1700, words: 'as long as in Russian', kind: 'timeline', areSeen: true },
  { width: 1280, words: 'in English', kind: 'thumbnail', areSeen: false },
] as const)(
  'at $width px, words $words in $kind mode are seen: $areSeen',
  async ({ width, words, kind, areSeen }) => {
    // A longer text in this one label stands in for a wordier language, and all five buttons must
    // react to it together.
    const word = get('TimelineMode').querySelector('span:last-child') as HTMLElement;
    const { textContent } = word;
    onTestFinished(async () => {
      word.textContent = textContent;
      publish('searchModeChange', 'timeline');
      await page.viewport(1000, 700);
    });
    addSystem(['cameras'], true);
    publish('serverLoaded', '1', true);
    if (words !== 'in English') word.textContent = 'Прямой эфир, поиск, миниатюры и шкала времени';
    await page.viewport(width, 800);
    publish('modeChange', mode.search);
    publish('searchModeChange', kind);

    const sizes = () =>
      ['live', 'search', 'configuration', 'TimelineMode', 'ThumbnailMode'].map((id) => get(id).offsetWidth);
    // A button of at most 48 pixels counts as one without its words.
    const isTerse = (size: number) => size <= 48;
    // All buttons must agree: with areSeen true, each is wider than 48, and otherwise none is. A
    // mixture fails both ways. The poll gives the tool bar time to react to the new width.
    await expect.poll(() => sizes().every((size) => isTerse(size) !== areSeen)).toBe(true);
    // The right end of the furthest group shows whether the tool bar still fits into the window.
    const ends = [...get('Toolbar').children].map((group) => group.getBoundingClientRect().right);
    expect(Math.max(...ends)).toBeLessThanOrEqual(width);
  },
);

test('whoever holds a trigger on sees that also in a window that is too small for the tool bar', async () => {
  onTestFinished(async () => {
    publish('userActivatedTriggers', []);
    await page.viewport(1000, 700);
  });
  const horn = addHorn();
  publish('modeChange', mode.live);
  await page.viewport(500, 700);
  const findEnd = () => get('softTriggers').getBoundingClientRect().right;
  // First the button has to lie beyond the edge at 500, or the last check would prove nothing
  // about the held trigger.
  await expect.poll(findEnd).toBeGreaterThan(500);
  publish('userActivatedTriggers', [horn]);
  await expect.poll(findEnd).toBe(500);
});

test('in a narrow window, the tree lies over the page from a press on its button until a page is chosen', async () => {
  publish('modeChange', mode.live);
  publish('changeLeftNavSize', 200);
  await page.viewport(390, 800);
  await new Promise(requestAnimationFrame); // the column hears of that before, and would else close when it is open again
  const noted = note('leftNavSizeChange');
  publish('modeChange', mode.configuration);
  // In a wide window the configuration opens the column; here it would cover the page.
  expect(isSeen('Left')).toBe(false);

  get('hideShowNav').click();
  // The page begins at the left edge although the tree is open, so the tree lies over it and takes
  // no width from it.
  await expect.poll(() => get('Right').getBoundingClientRect().left).toBe(0);
  for (const why of ['it is chosen', 'it is there already']) {
    // True opens and doesn't flip, so it does no harm in the first round, where the button has
    // opened the tree already. In the second round the page is already chosen, and the press must
    // close the tree all the same.
    publish('toggleLeftNav', true);
    await page.getByRole('treeitem', { name: 'Systems', exact: true }).click();
    expect(isSeen('Left'), why).toBe(false);
  }
  publish('modeChange', mode.live);
  expect(isSeen('Left')).toBe(true);
  // A message without false as its third item would be stored, and what a narrow window does to
  // the column must not replace the width for wide ones.
  expect(noted.filter(([, , isStored]) => isStored === undefined)).toEqual([]);
});

test('the tree gives way to the page when a tablet is turned upright, and comes back beside it', async () => {
  await page.viewport(960, 600);
  publish('modeChange', mode.configuration);
  publish('changeLeftNavSize', 200);
  const noted = note('leftNavSizeChange');
  // Mode and chosen width stay as they are, so only the lack of room can close the column.
  await page.viewport(600, 960);
  await expect.poll(() => isSeen('Left')).toBe(false);
  await expect.poll(() => noted.at(-1)).toEqual(['leftNavSizeChange', 0, false]); // which isn't stored
  await page.viewport(960, 600);
  await expect.poll(() => isSeen('Left')).toBe(true);
});

test('a window without room for it stores the width of the column as the user has chosen it', async () => {
  publish('modeChange', mode.live);
  await page.viewport(500, 700);
  const noted = note('leftNavSizeChange');
  publish('changeLeftNavSize', 400);
  expect(noted).toEqual([['leftNavSizeChange', 400, false]]);
  // The column is drawn at 250, half of the window, while the message above carries the 400 that
  // was asked for.
  expect(get('Left').offsetWidth).toBe(250);
  // The first click closes the column and stores 0; the second opens it and stores 400, not the
  // 250 that fit.
  for (const stored of [0, 400]) {
    get('hideShowNav').click();
    await expect.poll(() => noted.at(-1)).toEqual(['leftNavSizeChange', stored, undefined]);
  }
});
