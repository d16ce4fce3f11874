/*
 * Draws settings rows in a browser and checks what a tap, a screen reader and the layout make of
 * them. Taps are counted by one spy that the tests share, so a test that relies on its count
 * clears it before drawing. Rows that lead elsewhere are judged by the action they send or by the
 * address that reaches the fake phone.
 */
import { type ReactNode, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger } from '../../../../../test/browser/finger';
import { nextAction } from '../../../../../test/browser/nextAction';
import { playContrastTheme } from '../../../../../test/browser/playContrastTheme';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import { ToolbarTitle } from '../../header/ToolbarTitle';
import { PageTypes } from '../../libs/PageTypes';
import { Dialog } from '../components/Dialog';
import { PageSectionEditableItem } from './PageSectionEditableItem';
import { PageSectionItem } from './PageSectionItem';
import { PageSectionPageLinkItem } from './PageSectionPageLinkItem';
import { PageSectionToggleItem } from './PageSectionToggleItem';
import { PageSectionUrlItem } from './PageSectionUrlItem';

const onTap = vi.fn();
const row = { name: 'Login', children: 'Manual' };
const tap = (text: string) => finger.tap(page.getByText(text).element());

test.each<{ kind: string; role: string; row: ReactNode; taps: number }>([
  {
    kind: 'an ordinary row',
    role: 'button',
    row: <PageSectionItem {...row} onTap={onTap} />,
    taps: 1,
  },
  {
    kind: 'a disabled row',
    role: 'button',
    row: <PageSectionItem {...row} onTap={onTap} disabled />,
    taps: 0,
  },
  {
    kind: 'a row with a switch',
    role: 'switch',
    row: <PageSectionToggleItem {...row} active onToggle={onTap} />,
    taps: 1,
  },
  {
    kind: 'a row with a disabled switch',
    role: 'switch',
    row: <PageSectionToggleItem {...row} active onToggle={onTap} disabled />,
    taps: 0,
  },
])('the whole of $kind is one control, called $taps times for each tap', async ({ role, row, taps }) => {
  onTap.mockClear();
  render(row);
  // The name and the text under it are tapped in turn, because the button or switch has to answer
  // for both. The expected total grows with the taps: 1, then 2 for a live row, and 0 both times
  // for a disabled one. A tap that counted twice would break the total.
  for (const [index, text] of ['Login', 'Manual'].entries()) {
    await tap(text);
    await expect.poll(() => onTap.mock.calls.length).toBe((index + 1) * taps);
  }
  expect(page.getByRole(role, { name: 'Login' })).toHaveAccessibleDescription('Manual');
});

test('the row of the open page keeps its mark in a contrast theme', async () => {
  const { container } = render(<PageSectionItem {...row} isCurrent />);
  // Returns the colour as a plain string, so `mark` keeps the value from before the theme changes.
  // It has to be read first.
  const readMark = () =>
    getComputedStyle(container.querySelector('[data-current]') as Element, '::before').backgroundColor;
  const mark = readMark();
  await playContrastTheme();
  expect(readMark()).toBe(mark);
});

/** Has an editor of its own among its children. */
function RowWithDialog() {
  const [isOpen, setIsOpen] = useState(false);
  // The call is counted before the dialog opens, so the opening tap accounts for exactly one call.
  const open = () => {
    onTap();
    setIsOpen(true);
  };
  return (
    <PageSectionEditableItem name="Disconnect Time" onTap={open}>
      10 Minutes
      {isOpen && (
        <Dialog title="Minutes" onRequestClose={() => setIsOpen(false)}>
          <button type="button" onClick={() => setIsOpen(false)}>
            Done
          </button>
        </Dialog>
      )}
    </PageSectionEditableItem>
  );
}

test('what happens in the dialog of a row does not reach the row', async () => {
  onTap.mockClear();
  render(<RowWithDialog />);
  await tap('10 Minutes');
  // Needs the exact match, since "10 Minutes" in the row contains the same word.
  await page.getByText('Minutes', { exact: true }).click();
  await page.getByText('Done').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(onTap).toHaveBeenCalledTimes(1);
});

test('rows lead to pages of the application and to addresses outside of it', async () => {
  const phone = startFakePhone();
  render(
    <>
      <PageSectionPageLinkItem name="Open Source Software" page={PageTypes.licenses} />
      <PageSectionUrlItem name="Documentation" url="https://docs.brinmoor.example" />
    </>,
  );
  // Waiting begins before the tap, so that the action it sends is not missed.
  const change = nextAction(ApplicationActions.changePage);
  await tap('Open Source Software');
  expect((await change).payload).toBe(PageTypes.licenses);
  await tap('Documentation');
  await expect.poll(() => phone.openedAddresses).toEqual(['https://docs.brinmoor.example']);
});

/**
 * The Latin letter at the end is what tells the directions apart. Read from right to left, A
 * stands at the far left; read from left to right, it stands to the right of the Hebrew word. With
 * "12" as the end, both would look alike.
 */
const DOOR = 'דלת 12 A';

test.each<{ place: string; drawn: ReactNode }>([
  { place: 'title of a page', drawn: <ToolbarTitle content={DOOR} /> },
  { place: 'text of a row', drawn: <PageSectionItem name="Server">{DOOR}</PageSectionItem> },
  {
    place: 'value of a row',
    drawn: (
      <PageSectionEditableItem name="Name" value={DOOR}>
        {DOOR}
      </PageSectionEditableItem>
    ),
  },
])('a name that is written from right to left is read so as the $place', ({ drawn }) => {
  render(drawn);
  const text = page.getByText(DOOR).element().firstChild;
  if (!text) throw new Error('The name is not drawn.');
  // Measures the left edge of one character, which needs the text node itself and not its element.
  // Here index 7 is the A and index 0 the first Hebrew letter.
  const leftOf = (index: number) => {
    const range = new Range();
    range.setStart(text, index);
    range.setEnd(text, index + 1);
    return range.getBoundingClientRect().left;
  };
  expect(leftOf(DOOR.length - 1)).toBeLessThan(leftOf(0));
});
