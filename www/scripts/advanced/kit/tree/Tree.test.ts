/*
 * Drives a tree in the browser by mouse, finger and keyboard, and reads the outcome from roles,
 * text and focus in the page. Tests start with showTree, which puts the tree between two other Tab
 * stops and empties `done`, the log that the rows' handlers and the drop target share. Trees with
 * more rows than one task makes are polled, since the rest of them follow in later tasks.
 */
import { range } from 'es-toolkit';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger, middleOf, mouse } from '../../../../../test/browser/finger';
import type { Cargo } from '../drag/Cargo';
import { makeDropTarget } from '../drag/dropTargets';
import { Tree } from './Tree';
import type { TreeRow } from './TreeRow';

const done: string[] = [];

/**
 * One name serves as key, item and mark, so a test can mark a row by its name. `more` is spread
 * last, so even `onOpen: undefined` takes the handler away.
 */
const leaf = (name: string, more: Partial<TreeRow<string>> = {}): TreeRow<string> => ({
  key: name,
  name,
  item: name,
  marks: [name],
  onOpen: () => done.push(`open ${name}`),
  ...more,
});

/**
 * Has neither onClick nor onOpen, so a plain click on it closes or opens it. The key is fixed: a
 * second one beside it needs its own, or the two would share a path.
 */
const depot = (...children: TreeRow<string>[]): TreeRow<string> => ({
  key: 'depot',
  name: 'Depot',
  children,
});

function showTree(rows: readonly TreeRow<string>[], options = {}) {
  const leaving = new AbortController();
  // Holds the focus at first, so that one press of Tab enters the tree and the next one reaches
  // the panel.
  const before = document.createElement('button');
  const node = document.createElement('div');
  const panel = document.createElement('div');
  panel.style.cssText = 'position: relative; height: 50px';
  panel.tabIndex = 0;
  document.body.append(before, node, panel);
  onTestFinished(() => {
    leaving.abort();
    for (const element of [before, node, panel]) element.remove();
  });
  // Emptied in place, because the handlers of all rows push to this same array.
  done.length = 0;
  const onDrop = (cargo: Cargo) => done.push(`drop ${'group' in cargo && cargo.group.name}`);
  makeDropTarget(panel, { accepts: () => true, onDrop }, leaving.signal);
  const tree = new Tree<string>(node, { label: 'Cameras', signal: leaving.signal, ...options });
  tree.draw(rows);
  before.focus();
  return { tree, node, panel };
}

const row = (name: string) => page.getByRole('treeitem', { name, exact: true });
const focused = () => document.activeElement?.textContent.trim();
const listed = () =>
  page
    .getByRole('treeitem')
    .elements()
    .map(({ textContent }) => textContent.trim());

test('the whole tree is one stop of the Tab key, and keys lead to every row', async () => {
  const { panel } = showTree([
    depot(leaf('Gate'), leaf('Dock')),
    { ...depot(leaf('Mill')), key: 'mill', name: 'Old' },
  ]);
  await userEvent.tab();
  // Each step starts from the row where the last one ended. With Old closed, Mill is no longer
  // among the seen rows, so ArrowDown finds nothing below and the focus stays. The first
  // ArrowRight opens Old, and only the second goes to its child.
  const steps = [
    ['{ArrowDown}', 'Gate'],
    ['{End}', 'Mill'],
    ['{ArrowLeft}', 'Old'],
    ['{ArrowLeft}', 'Old'], // which closes it
    ['{ArrowDown}', 'Old'],
    ['{ArrowRight}', 'Old'],
    ['{ArrowRight}', 'Mill'],
    ['d', 'Depot'],
    ['d', 'Dock'],
  ] as const;
  for (const [key, name] of steps) {
    await userEvent.keyboard(key);
    // The key stands on both sides so that a failure tells which step it was.
    expect([key, focused()]).toEqual([key, name]);
  }
  await userEvent.keyboard('{Enter}');
  expect(done).toEqual(['open Dock']);
  await userEvent.tab();
  expect(document.activeElement).toBe(panel);
  await userEvent.tab({ shift: true });
  expect(focused()).toBe('Dock');
});

test('what is closed stays closed when the tree is drawn anew, and the focus goes where its row has gone', async () => {
  const { tree } = showTree([depot(leaf('Gate'), leaf('Dock'), leaf('Roof'))]);
  await row('Dock').click();
  // Dock was third of the seen rows, after Depot and Gate. The third is now Gate, under the same
  // parent, so it takes over the focus.
  tree.draw([depot(leaf('Roof'), leaf('Gate'))]);
  expect(focused()).toBe('Gate');
  await row('Depot').click();
  tree.draw([depot(leaf('Gate'), leaf('Yard')), leaf('Mill')]);
  expect(listed()).toEqual(['Depot', 'Mill']);
  // The first click opens Depot. The second counts as a repeat and turns nothing, or the row would
  // end up closed again.
  await row('Depot').dblClick();
  expect(listed()).toEqual(['Depot', 'Gate', 'Yard', 'Mill']);
});

test('a double click opens a row, and so does one tap of a finger', async () => {
  showTree([leaf('Gate'), leaf('Dock', { onOpen: undefined, onClick: () => done.push('click Dock') })]);
  await row('Gate').click();
  expect(done).toEqual([]);
  await row('Gate').dblClick();
  await row('Dock').dblClick();
  await finger.tap(row('Gate').element());
  // A single mouse click opens nothing, and the second click on Dock is a repeat, so its onClick
  // runs once. The last entry comes from the tap, whose click opens at once.
  await expect.poll(() => done).toEqual(['open Gate', 'click Dock', 'open Gate']);
});

test('a double click opens nothing that has come under the pointer between its clicks', async () => {
  const swap = () => tree.draw([leaf('Dock'), leaf('Gate')]);
  const { tree } = showTree([leaf('Gate', { onClick: swap }), leaf('Dock')]);
  // The first click swaps the rows, so the second lands on Dock. Its path differs from the one
  // clicked before, the count starts again at 1, and the double click is ignored.
  await row('Gate').dblClick();
  expect(listed()).toEqual(['Dock', 'Gate']);
  expect(done).toEqual([]);
  await row('Dock').dblClick();
  expect(done).toEqual(['open Dock']);
});

test('a new mark touches the rows whose mark changes, and no others', async () => {
  const names = Array.from({ length: 1500 }, (_, index) => `Camera ${index}`);
  const { tree, node } = showTree([depot(...names.map((name) => leaf(name)))]);
  // All rows must be there before the observer starts, or it would also report those still being
  // made.
  await expect.poll(() => node.querySelectorAll('.treeRow').length).toBe(1501); // a few hundred of them in each task
  tree.mark(new Set(['Camera 3', 'Camera 4']));
  const touched = new Set<string | undefined>();
  const observer = new MutationObserver((changes) => {
    for (const { target } of changes) touched.add(target.textContent?.trim());
  });
  observer.observe(node, { subtree: true, childList: true, attributes: true, characterData: true });
  // Camera 4 is in both sets and must stay untouched, while 3 loses its mark and 1400 gains one.
  tree.mark(new Set(['Camera 4', 'Camera 1400']));
  await expect.poll(() => [...touched]).toEqual(['Camera 3', 'Camera 1400']);
  observer.disconnect();
  expect(page.getByRole('treeitem', { selected: true }).elements()).toHaveLength(2);

  // Other classes don't take the mark away.
  tree.draw([leaf('Camera 4', { look: 'camera-loss' })]);
  tree.draw([leaf('Camera 4', { look: 'camera-ptz' })]);
  await expect.element(row('Camera 4')).toHaveClass('selected', 'camera-ptz');
});

test('a mark opens what hides its row, where the tree is made so', async () => {
  // Hall is open and only Depot gets closed, so the way up from Cellar has to go on past an open
  // parent.
  const { tree } = showTree([depot({ ...depot(leaf('Cellar')), name: 'Hall' })], { opensToMarked: true });
  await row('Depot').click();
  tree.mark(new Set(['Cellar']));
  expect(listed()).toEqual(['Depot', 'Hall', 'Cellar']);
});

test('a mark finds its row also where that has yet to be listed', async () => {
  const branch = (name: string, children: TreeRow<string>[]) =>
    leaf(name, { startsClosed: true, children: () => children });
  const cameras = range(1000).map((index) => leaf(`Camera ${index}`));
  const { tree } = showTree([branch('North', cameras), branch('South', [leaf('Cellar')])], {
    opensToMarked: true,
  });
  // North's thousand rows stand before South's, yet all of them are listed before the mark is
  // looked for. North stays closed, as nothing in it is marked.
  tree.mark(new Set(['Cellar']));
  await expect.poll(listed).toEqual(['North', 'South', 'Cellar']);
});

test('rows with one key, without a name or with markup in it are all there', async () => {
  showTree([leaf('<b>A</b> & B', { key: '1' }), leaf('Gate', { key: '1' }), leaf(' ', { key: '1' })]);
  // A name of blanks leaves the row without text, but it can still be found as "Unnamed".
  expect(listed()).toEqual(['<b>A</b> & B', 'Gate', '']);
  await expect.element(row('Unnamed')).toBeVisible();
});

test('a copy of the row is under the pointer that drags it', async () => {
  const cargo = { kind: 'group', group: { name: 'Yard' } } as Cargo;
  const { panel } = showTree([leaf('Gate', { cargo })]);
  const { x, y } = middleOf(row('Gate').element());
  await mouse.down({ x, y });
  await mouse.move({ x: x + 20, y });
  const target = middleOf(panel);
  await mouse.move(target);
  const image = document.querySelector('.dragImage') as HTMLElement;
  await expect.poll(() => middleOf(image)).toEqual(target);
  await mouse.up(target);
  expect(done).toEqual(['drop Yard']);
});

test('the space bar picks a row up and drops it on a panel, until Escape puts it back', async () => {
  const cargo = { kind: 'group', group: { name: 'A & B <b>' } } as Cargo;
  const { panel, tree } = showTree([leaf('Gate', { cargo })]);
  const notice = page.getByRole('status');
  // The row has cargo and no onTick, so the tree leaves the space bar to the drag source. The
  // focus then moves to the panel, where the next keys are pressed.
  const pickUp = async () => {
    (row('Gate').element() as HTMLElement).focus();
    await userEvent.keyboard(' ');
    await expect.element(notice).toHaveTextContent('A & B <b>');
    panel.focus();
  };
  await pickUp();
  // The space after Escape must drop nothing; the log further down would show it.
  await userEvent.keyboard('{Escape} ');
  await expect.element(notice).toHaveTextContent(/^$/);
  await pickUp();
  // The first space drops the cargo, and the second finds none left, so there is a single entry.
  await userEvent.keyboard('  ');
  expect(done).toEqual(['drop A & B <b>']);

  await pickUp();
  tree.draw([]); // a log-out has taken it away
  await userEvent.keyboard(' ');
  expect(done).toHaveLength(1);
});

test('rows that come in large numbers drive away none of those that are there', async () => {
  const names = (letter: string) => Array.from({ length: 300 }, (_, index) => `${letter} ${index}`);
  const late = [leaf('Mill'), leaf('Yard')];
  const { tree } = showTree(late);
  await userEvent.tab();
  await userEvent.keyboard('{End}');
  expect(focused()).toBe('Yard');
  tree.draw([...names('Gate').map((name) => leaf(name)), ...late]);
  // Checked without polling, while many of the 300 new rows above are still to be made: the old
  // ones must not wait for them.
  expect(listed().slice(-2)).toEqual(['Mill', 'Yard']);
  expect(focused()).toBe('Yard');
  await expect.poll(() => listed().length).toBe(302);
  expect(focused()).toBe('Yard');
});

test.each([
  { given: 'as lists', give: (rows: TreeRow<string>[]) => rows },
  { given: 'by functions', give: (rows: TreeRow<string>[]) => () => rows },
])('long branches, given $given, all get their order, and the focus stays on its row', async ({ give }) => {
  const names = Array.from({ length: 400 }, (_, index) => `${index}`);
  const keys = ['A', 'B', 'C', 'D', 'E'];
  const systems = (order: readonly string[]) =>
    keys.map((key) => ({ key, name: key, children: give(order.map((name) => leaf(key + name))) }));
  const wanted = (order: readonly string[]) =>
    keys.flatMap((key) => [key, ...order.map((name) => key + name)]);
  const { tree } = showTree(systems(names));
  await expect.poll(listed).toEqual(wanted(names));
  await userEvent.tab();
  await userEvent.keyboard('{End}');
  // E399 was the last row of all and is now the first below E. The focus has to follow the row,
  // not the place at the end.
  tree.draw(systems(names.toReversed()));
  await expect.poll(listed).toEqual(wanted(names.toReversed()));
  expect(focused()).toBe('E399');
});
