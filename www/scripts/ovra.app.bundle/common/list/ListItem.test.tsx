/*
 * Operates single rows, and a small list with a row that opens, by mouse, finger and key in the
 * browser. Some tests count the calls of `onTap` to show which parts of a row react and when. The
 * others read what reaches the user: the opacity at which a button is seen, and the names, states
 * and positions that a screen reader is given.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import { TextButton } from '../buttons/TextButton';
import { List } from './List';
import { ListItem, type ListItemProps } from './ListItem';
import { ParentListItem } from './ParentListItem';

beforeEach(() => ApplicationActions.resetAllData());

test.each([
  { what: 'counts once', props: {}, taps: 3 },
  { what: 'counts on a dimmed row too', props: { dimmed: true }, taps: 3 },
  { what: 'is ignored by a disabled row', props: { disabled: true }, taps: 0 },
])('a tap $what, by mouse, finger and key', async ({ props, taps }) => {
  const onTap = vi.fn();
  render(<ListItem lines={['Gate', 'Northgate']} onTap={onTap} {...props} />);
  const name = page.getByRole('button', { name: 'Gate' }).element() as HTMLElement;
  // `force` skips the wait for an enabled button, which one with `aria-disabled` would never
  // become. The click still reaches it, so the row itself has to ignore it.
  await userEvent.click(name, { force: true });
  await finger.tap(name);
  name.focus();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => onTap.mock.calls.length).toBe(taps);
});

test('the whole row is the area of its name, but for the controls in it', async () => {
  const [onTap, onControl] = [vi.fn(), vi.fn()];
  const control = (name: string) => <TextButton onTap={onControl}>{name}</TextButton>;
  const { container } = render(
    <ListItem
      left={control('Type')}
      lines={['Recorder 1', <span key="status">Connected {control('More Info')}</span>]}
      right={control('Edit')}
      onTap={onTap}
    />,
  );
  const row = container.firstElementChild as HTMLElement;
  expect(row.clientHeight).toBeGreaterThanOrEqual(48);
  // One point is in a corner and the other at the bottom edge, away from the words of the name.
  // Both count because the area of the name's button covers the row.
  for (const position of [
    { x: 2, y: 2 },
    { x: row.clientWidth / 2, y: row.clientHeight - 2 },
  ]) {
    await userEvent.click(row, { position });
  }
  expect(onTap).toHaveBeenCalledTimes(2);
  for (const name of ['Type', 'More Info', 'Edit']) await page.getByRole('button', { name }).click();
  expect(onControl).toHaveBeenCalledTimes(3);
  expect(onTap).toHaveBeenCalledTimes(2);
});

test('a disabled button is seen as well on a dimmed row as on any other', () => {
  const button = (name: string) => <TextButton disabled>{name}</TextButton>;
  render(
    <>
      <ListItem lines={['Gate']} right={button('Open')} />
      <ListItem lines={['Yard']} right={button('Close')} dimmed />
    </>,
  );
  const [open, close] = ['Open', 'Close'].map((name) => getSeenOpacity(page.getByText(name).element()));
  expect(close).toBe(open);
});

/**
 * Opacities multiply from an element up through its ancestors. A button of 0.5 in a row of 0.5
 * would be seen at 0.25 and fail the comparison.
 */
const getSeenOpacity = (element: Element | null): number =>
  element ? Number(getComputedStyle(element).opacity) * getSeenOpacity(element.parentElement) : 1;

test('a screen reader hears of a row what is seen', async () => {
  const draw = (props: Partial<ListItemProps>) => () => (
    <ListItem lines={['Gate', 'Northgate', 'Recorder 1']} onTap={() => {}} {...props} />
  );
  const zone = { key: 'zone', content: draw({ selected: true }) };
  const zones = {
    key: 'zones',
    // `id` and `listId` repeat the entry's key and the list's id, under which `List` looks up the
    // open rows. With others, the tap would not bring up `zone`.
    content: () => <ParentListItem id="zones" listId="doors" lines={['Zones']} />,
  };
  render(
    <List
      id="doors"
      items={[
        { key: 'gate', content: draw({ lines: [''] }) },
        { ...zones, children: [zone] },
      ]}
    />,
  );
  const parent = page.getByRole('button', { name: 'Zones' });
  await expect.element(parent).toHaveAttribute('aria-expanded', 'false');
  await parent.click();
  await expect.element(parent).toHaveAttribute('aria-expanded', 'true');
  // This button is in the row that has just been opened. The entry `gate` has an empty first line,
  // so it answers to `Without a name`.
  const name = page.getByRole('button', { name: 'Gate' });
  await expect.element(name).toHaveAccessibleDescription('Northgate Recorder 1');
  await expect.element(name).toHaveAttribute('aria-current', 'true');
  const positions = page
    .getByRole('listitem')
    .elements()
    .map((row) => ['level', 'posinset', 'setsize'].map((part) => row.getAttribute(`aria-${part}`)).join());
  // Level, place among the siblings, and their number: the outer rows are 1 and 2 of 2, and the
  // opened one is 1 of 1 on level 2.
  expect(positions).toEqual(['1,1,2', '1,2,2', '2,1,1']);
  await expect.element(page.getByRole('button', { name: 'Without a name' })).toBeVisible();
});
