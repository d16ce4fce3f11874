/*
 * Renders a real `List` inside a scrolling area in the browser and measures the result: which rows
 * are in the document, where they stand and which has the focus. Tests mostly build entries with
 * `toEntry` or `gates`, render them through `inArea`, then change the items with `redraw` or the
 * place with `scrollTo`. Drawing and correcting the place can take some frames, so `nextFrames`
 * has to pass before positions are compared. The stores are emptied before each test, since open
 * rows and filter text are kept under a list id that many tests share.
 */
import { range } from 'es-toolkit';
import { type ReactNode, useState } from 'react';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import { stateContainer } from '../../stores/container';
import { expandListItems, filterList } from '../../stores/container/list';
import { resetAllData } from '../../utils/storage/container';
import { TextButton } from '../buttons/TextButton';
import { Dialog } from '../components/Dialog';
import { Scrollbars } from '../components/Scrollbars';
import { List } from './List';
import type { ListEntry } from './ListEntry';
import { ListItem } from './ListItem';
import { recall } from './rows/listMemory';

const HEIGHT = 600;
/** Rows on the screen, and the most that may be drawn besides. */
const MOST_ROWS = HEIGHT / 48 + 1 + 12;

beforeEach(async () => {
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData());
  await page.viewport(390, HEIGHT);
});

type Gate = { name: string; height?: number };
const content = ({ name, height }: ListEntry<Gate>) => (
  <div style={{ height }}>
    <ListItem lines={[name]} onTap={() => {}} />
  </div>
);
const toEntry = (name: string, others: Partial<ListEntry<Gate>> = {}): ListEntry<Gate> => ({
  key: name,
  name,
  content,
  ...others,
});
const gates = (from: number, to: number) => range(from, to).map((index) => toEntry(`Gate ${index}`));

/** As on a page: the list lies in an area that scrolls. */
const Area = ({ children }: { children: ReactNode }) => (
  <div style={{ position: 'relative', height: HEIGHT }}>
    <Scrollbars className="area">{children}</Scrollbars>
  </div>
);
const inArea = (items: readonly ListEntry[], above?: ReactNode) => (
  <Area>
    {above}
    <List id="gates" header={<p style={{ height: 100 }}>Header</p>} items={items} />
  </Area>
);
const area = () => document.querySelector('.area') as HTMLElement;
const rows = () => [...document.querySelectorAll('li')];
const nextFrames = async () => {
  for (let frame = 0; frame < 3; frame += 1) await new Promise(requestAnimationFrame);
};
const scrollTo = async (top: number) => {
  area().scrollTop = top;
  await nextFrames();
};
/**
 * The match is exact because `Gate 105` is also a part of `Gate 1050`, which some tests list above
 * it.
 */
const topOf = (name: string) => page.getByText(name, { exact: true }).element().getBoundingClientRect().top;

test('only the rows near the screen are drawn, also of an open row with a thousand below it', async () => {
  const group = toEntry('Group', { children: gates(0, 1000) });
  stateContainer.dispatch(expandListItems('gates', ['Group']));
  render(inArea([...gates(1000, 1003), group, ...gates(2000, 7000)]));
  // There are 3 + 1 + 1000 + 5000 = 6004 rows. The last stop lies beyond the end, so the browser
  // halts at the lowest place, where `Gate 6999` must show.
  for (const top of [0, 20_000, 100_000, area().scrollHeight]) {
    await scrollTo(top);
    const places = rows().map((row) => row.getBoundingClientRect());
    expect(places.length).toBeLessThanOrEqual(MOST_ROWS);
    // The drawn rows must also leave no gap: the first begins at or above the upper edge, or below
    // the header of 100 pixels when nothing is scrolled, and the last reaches the lower edge, give
    // or take a pixel.
    expect(places[0]?.top).toBeLessThanOrEqual(top === 0 ? 100 : 0);
    expect(places.at(-1)?.bottom).toBeGreaterThanOrEqual(HEIGHT - 1);
  }
  await expect.element(page.getByText('Gate 6999')).toBeVisible();
});

const Counter = ({ name }: { name: string }) => {
  const [taps, setTaps] = useState(0);
  return <TextButton onTap={() => setTaps(taps + 1)}>{`${name}: ${taps}`}</TextButton>;
};

test('a row keeps its state when others come, go and change places, and a repeated key makes a row of its own', async () => {
  const counter = (key: string, name = key): ListEntry => ({ key, content: () => <Counter name={name} /> });
  // Two entries share the key `South`. The second use of a key is matched with its second use in
  // the next drawing, so the count of 2 stays apart from the first one's 1.
  const { redraw } = render(inArea([counter('North'), counter('South'), counter('South', 'Second')]));
  await page.getByText('South: 0').click();
  await page.getByText('Second: 0').click();
  await page.getByText('Second: 1').click();
  redraw(inArea([counter('South'), counter('East'), counter('South', 'Second'), counter('North')]));
  expect(rows().map(({ textContent }) => textContent)).toEqual([
    'South: 1',
    'East: 0',
    'Second: 2',
    'North: 0',
  ]);
});

test('a row is drawn again only when its own record or its expanded flag has changed', async () => {
  const drawn: string[] = [];
  const noted = ({ name }: ListEntry<Gate>) => {
    drawn.push(name);
    return name;
  };
  // Each call makes new records with equal values, and a new `children` array for `North`. A list
  // that went by the identity of these would draw the rows again.
  const build = (name = 'South') =>
    inArea([
      toEntry('North', { content: noted, children: [toEntry('Wicket', { content: noted })] }),
      toEntry('South', { content: noted, name }),
    ]);
  const { redraw } = render(build());
  // Empties the array as it reads it, so the next check sees only later drawings. The poll below
  // reads `drawn` itself, as its repeated readings must not take entries away.
  const takeDrawn = () => drawn.splice(0);
  expect(takeDrawn()).toEqual(['North', 'South']);
  redraw(build());
  expect(takeDrawn()).toEqual([]);
  redraw(build('South Gate'));
  expect(takeDrawn()).toEqual(['South Gate']);
  await page.getByRole('button', { name: 'Expand' }).click();
  await expect.poll(() => drawn).toEqual(['North', 'Wicket']);
});

test('a list without a header begins at its first row, however high that is', async () => {
  const cards = range(30).map((index) => toEntry(`Card ${index}`, { height: 200 }));
  render(
    <Area>
      <List id="cards" items={cards} />
    </Area>,
  );
  // Rows of 200 pixels are far higher than the usual 49. Once they have been measured, making up
  // for the difference must not move a list that stands at its top.
  await nextFrames();
  expect(area().scrollTop).toBe(0);
});

describe('nothing on the screen jumps', () => {
  // With rows of 49 pixels below a header of 100, the row at the upper edge after scrolling to
  // 5000 is (5000 - 100) / 49 = 100. `Gate 105` is then about five rows down, in plain view.
  const start = gates(0, 500);
  test.each([
    { what: 'a row above it grows', items: [toEntry('Gate 0', { height: 300 }), ...start.slice(1)] },
    { what: 'rows come above it', items: [...gates(1000, 1200), ...start] },
    { what: 'rows above it go', items: start.slice(50) },
    {
      what: 'the rows above it change places',
      items: [...start.slice(0, 50).toReversed(), ...start.slice(50)],
    },
    { what: 'what lies above the list grows', items: start, above: <p style={{ height: 200 }}>Video</p> },
  ])('when $what', async ({ items, above }) => {
    const { redraw } = render(inArea(start));
    await scrollTo(5000);
    const before = topOf('Gate 105');
    // For 200 more rows above, the area has to scroll about 200 * 49 = 9800 pixels further to keep
    // the row where it was; for 50 fewer, 2450 back.
    redraw(inArea(items, above));
    await nextFrames();
    expect(topOf('Gate 105')).toBeCloseTo(before, 0);
  });

  test('when a row just above it grows while the list is scrolled up', async () => {
    const { redraw } = render(inArea(start));
    await scrollTo(5060);
    await scrollTo(5000);
    const before = topOf('Gate 105');
    // Confirms that the row about to grow begins above the upper edge; lower down, it would
    // rightly push the others.
    expect(topOf('Gate 98')).toBeLessThan(0);
    redraw(inArea(start.with(98, toEntry('Gate 98', { height: 300 }))));
    await nextFrames();
    expect(topOf('Gate 105')).toBeCloseTo(before, 0);
  });

  test('but at its beginning, a list shows what comes above', async () => {
    const { redraw } = render(inArea(start));
    // Nothing is scrolled here, so holding `Gate 0` in its place would hide the 200 new rows above
    // it.
    redraw(inArea([...gates(1000, 1200), ...start]));
    await nextFrames();
    expect(rows()[0]).toHaveTextContent('Gate 1000');
    expect(area().scrollTop).toBe(0);
  });
});

test('whoever comes back finds the same place, unless the filter text has changed', async () => {
  const first = render(inArea(gates(0, 500)));
  await scrollTo(5000);
  const before = topOf('Gate 105');
  first.unmount();

  // Ten more rows lie above on the return, so a remembered scroll position of 5000 would show
  // other rows. The place has to be tied to a row.
  const second = render(inArea([...gates(1000, 1010), ...gates(0, 500)]));
  await nextFrames();
  expect(topOf('Gate 105')).toBeCloseTo(before, 0);

  stateContainer.dispatch(filterList('gates', 'gate'));
  await expect.poll(() => area().scrollTop).toBe(0);
  await scrollTo(5000);
  second.unmount();
  // The text changes while no list is shown, so the next one must notice that the remembered place
  // belongs to another text.
  stateContainer.dispatch(filterList('gates', ''));
  render(inArea(gates(0, 500)));
  await nextFrames();
  expect(area().scrollTop).toBe(0);
});

test('a list remembers nothing of rows that have gone for good, however often it is shown', () => {
  for (const from of [0, 100, 200]) {
    const { redraw, unmount } = render(inArea(gates(from, from + 3)));
    // Each round replaces its rows once, and the next starts with others again. After the last,
    // which begins at 200, only the heights of 250 to 252 may be left.
    redraw(inArea(gates(from + 50, from + 53)));
    unmount();
  }
  expect([...recall('gates').heights.keys()]).toEqual(['Gate 250', 'Gate 251', 'Gate 252']);
});

test('the keys lead to rows that were not drawn, and the row in focus stays when the list is scrolled away', async () => {
  render(inArea(gates(0, 5000)));
  const focused = () => document.activeElement?.textContent;
  await userEvent.tab();
  expect(focused()).toBe('Gate 0');
  // `End` and `Home` lead thousands of rows away, to rows that are not in the document when the
  // key is pressed, so they must be drawn before they can get the focus.
  for (const [key, name] of [
    ['End', 'Gate 4999'],
    ['ArrowUp', 'Gate 4998'],
    ['Home', 'Gate 0'],
    ['ArrowDown', 'Gate 1'],
  ]) {
    await userEvent.keyboard(`{${key}}`);
    expect(focused()).toBe(name);
    await expect.element(page.getByText(`${name}`, { exact: true })).toBeInViewport({ ratio: 1 });
  }
  // `Gate 1` is now about a thousand rows above the screen. It has to stay in the document,
  // because an element that is removed loses the focus, and Tab would not go on from there.
  await scrollTo(50_000);
  expect(focused()).toBe('Gate 1');
  await userEvent.tab();
  expect(focused()).toBe('Gate 2');
  await expect.element(page.getByText('Gate 2', { exact: true })).toBeInViewport();
});

/**
 * The dialog and its open state belong to the row's component, so both would vanish if the list
 * took the row away.
 */
function Owner({ onTap }: { onTap: () => void }) {
  const [isOpen, setOpen] = useState(false);
  const info = <TextButton onTap={() => setOpen(true)}>Info</TextButton>;
  return (
    <>
      <ListItem lines={['Owner']} right={info} onTap={onTap} />
      <Dialog isOpen={isOpen} title="Details" onRequestClose={() => setOpen(false)}>
        <button type="button">OK</button>
      </Dialog>
    </>
  );
}

test('nothing moves beneath a finger, and its tap counts for the row that it has touched', async () => {
  const onTap = vi.fn();
  const tapped = (name: string, note = '') => ({
    key: name,
    note,
    content: () => <ListItem lines={[name, note]} onTap={() => onTap(name)} />,
  });
  const names = () => rows().map(({ textContent }) => textContent);
  const { redraw } = render(inArea([tapped('North'), tapped('South')]));
  await finger.down(middleOf(page.getByText('South').element()));
  // While the finger is down, `South` may take on its new text, but `East` has to wait: it would
  // push `North` to where the finger is.
  redraw(inArea([tapped('East'), tapped('North'), tapped('South', 'Talking')]));
  expect(names()).toEqual(['North', 'SouthTalking']);
  await finger.up();
  await expect.poll(names).toEqual(['East', 'North', 'SouthTalking']);
  expect(onTap.mock.calls).toEqual([['South']]);
});

test('a row stays while its dialog is open, and goes when that has closed', async () => {
  const onTap = vi.fn();
  render(inArea([{ key: 'owner', content: () => <Owner onTap={onTap} /> }, ...gates(0, 500)]));
  await page.getByText('Info').click();
  await scrollTo(5000);
  // This button does nothing by itself. That it can be clicked shows that its row, scrolled far
  // out of sight, is still drawn.
  await page.getByText('OK').click();
  expect(onTap).not.toHaveBeenCalled();
  await userEvent.keyboard('{Escape}');
  await scrollTo(5100);
  expect(document.body).not.toHaveTextContent('Owner');
});

// The area takes its height from the list, while the list picks its rows by what the area shows.
// Rows must come out of this circle although there is no height to begin with.
test('in an area that is as high as its content, a list makes room for itself', () => {
  render(
    <Scrollbars autoHeight className="area">
      <List id="gates" items={gates(0, 3)} />
    </Scrollbars>,
  );
  expect(rows()).toHaveLength(3);
});

test('in an area of automatic height a list is as high as its rows, up to the limit', async () => {
  // One row of 49 pixels stays below the minimum of 69, three make 147, and a thousand are cut off
  // at 300.
  const build = (count: number) => (
    <Scrollbars autoHeight autoHeightMin={69} autoHeightMax={300} className="area">
      <List id="gates" items={gates(0, count)} />
    </Scrollbars>
  );
  const { redraw } = render(build(1));
  expect(area().clientHeight).toBe(69);
  redraw(build(3));
  expect(area().clientHeight).toBe(3 * 49);
  redraw(build(1000));
  expect(area().clientHeight).toBe(300);
  await scrollTo(20_000);
  expect(rows().length).toBeLessThanOrEqual(300 / 48 + 1 + 12);
});

test('a page that is hidden keeps the place of its list, and draws no rows', async () => {
  // Only the timeouts are faked, so the real frames that `nextFrames` waits for still come.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const build = (display: string) => <div style={{ display }}>{inArea(gates(0, 500))}</div>;
  const { redraw, unmount } = render(build('block'));
  await scrollTo(5000);
  const before = topOf('Gate 105');
  // Hidden elements measure zero, so nothing measured from now on may replace the remembered
  // place.
  redraw(build('none'));
  await nextFrames();
  vi.advanceTimersByTime(1000); // only now the list comes to rest
  expect(rows()).toEqual([]);
  redraw(build('block'));
  await nextFrames();
  expect(topOf('Gate 105')).toBeCloseTo(before, 0);

  unmount();
  const another = render(build('none'));
  await nextFrames();
  another.redraw(build('block'));
  await nextFrames();
  expect(topOf('Gate 105')).toBeCloseTo(before, 0);
});

test('a list sends no event that would count as a touch of the user', async () => {
  const onResize = vi.fn();
  window.addEventListener('resize', onResize);
  onTestFinished(() => window.removeEventListener('resize', onResize));
  // The group opens and then gives way to five plain rows, so the list changes its height twice,
  // without a `resize` event on the window.
  const { redraw } = render(inArea([toEntry('Group', { children: gates(0, 3) })]));
  await page.getByRole('button', { name: 'Expand' }).click();
  redraw(inArea(gates(0, 5)));
  await nextFrames();
  expect(onResize).not.toHaveBeenCalled();
});
