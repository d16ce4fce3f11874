/*
 * Tests the tool bar in a real layout, since the widths decide which items stay and which move
 * into the menu. An item is 48 pixels wide, so the 400 pixels of most cases hold the menu button
 * and all five items, while 240 hold just five buttons. `renderToolbar` draws such a bar together
 * with the container in which its menu opens.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import { ModalContainer } from '../modals/ModalContainer';
import { SettingsToolbar } from './SettingsToolbar';
import { Toolbar, type ToolbarProps } from './Toolbar';
import { ToolbarItem } from './ToolbarItem';

const ITEMS = ['Layouts', 'Search', 'Sort', 'Share', 'Info'];

/** A bar of a given width with a menu at the left and up to five items at the right. The fourth one is disabled. */
function renderToolbar(
  width: number,
  { count = ITEMS.length, ...props }: ToolbarProps & { count?: number } = {},
) {
  // The titles of the items that were tapped, in order.
  const log: string[] = [];
  const items = ITEMS.slice(0, count).map((title, index) => (
    <ToolbarItem key={title} icon="x" title={title} disabled={index === 3} onTap={() => log.push(title)} />
  ));
  // The null among the items at the right checks that a bar copes with an item that is left out.
  const draw = (barWidth: number) => (
    <>
      <div data-testid="bar" style={{ width: barWidth }}>
        <Toolbar
          left={[<ToolbarItem key="menu" icon="x" title="Menu" />]}
          right={[null, ...items]}
          title="Live"
          {...props}
        />
      </div>
      <ModalContainer />
    </>
  );
  const { container, redraw } = render(draw(width));
  return { container, log, resize: (barWidth: number) => redraw(draw(barWidth)) };
}

/**
 * A button with an icon is named by its label, a row of the menu by its text.
 */
const namesOf = (role: 'button' | 'menuitem') =>
  page
    .getByRole(role)
    .elements()
    .map((element) => element.getAttribute('aria-label') ?? element.textContent);

test('the last items move into a menu when the bar gets too narrow, and come back', async () => {
  const { resize } = renderToolbar(400);
  expect(namesOf('button')).toEqual(['Menu', ...ITEMS]);
  resize(240);
  // Six buttons would need 288 pixels. With 240 there is room for five, and one of them goes to
  // the button for the rest, so Share and Info have to leave.
  await expect.poll(() => namesOf('button')).toEqual(['Menu', 'Layouts', 'Search', 'Sort', 'More Items']);
  await userEvent.click(page.getByRole('button', { name: 'More Items' }));
  await expect.poll(() => namesOf('menuitem')).toEqual(['Share', 'Info']);
  resize(400);
  await expect.poll(() => namesOf('button')).toEqual(['Menu', ...ITEMS]);
});

test('an item that leaves the bar and comes back before the next frame has its place there again', async () => {
  const draw = (...titles: string[]) => (
    <Toolbar right={titles.map((title) => <ToolbarItem key={title} icon="x" title={title} />)} />
  );
  // In a frame, these callbacks run before the browser reports new sizes. The second frame is
  // needed to be sure that the report of the first has been given.
  const nextFrames = async () => {
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  };
  const { redraw } = render(draw('Layouts', 'Search'));
  await nextFrames(); // the browser tells of a new size only once in a frame
  // Nothing is awaited between the two drawings, so the item called Search goes and a new one
  // comes within the same frame.
  redraw(draw('Layouts'));
  redraw(draw('Layouts', 'Search'));
  await nextFrames();
  expect(namesOf('button')).toEqual(['Layouts', 'Search']);
});

test('a row of the menu closes the menu and does what its item does, a disabled one does neither', async () => {
  const { log } = renderToolbar(240);
  await userEvent.click(page.getByRole('button', { name: 'More Items' }));
  const disabled = page.getByRole('menuitem', { name: 'Share' });
  await userEvent.hover(disabled); // waits until the menu has unfolded
  // Forced, because an ordinary click would wait for the row to become enabled. That the menu
  // stays open shows in the next click, which still finds Info.
  await userEvent.click(disabled, { force: true });
  // Far to the right in the row, so it is the whole row that has to answer and not just its text.
  await userEvent.click(page.getByRole('menuitem', { name: 'Info' }), { position: { x: 270, y: 10 } });
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  expect(log).toEqual(['Info']);

  page.getByRole('button', { name: 'More Items' }).element().focus();
  await userEvent.keyboard('{Enter}');
  // Opened by key, the menu puts the focus on its first row even though that is disabled. Enter
  // works on the row below, which adds the second Info to the log.
  await expect.element(disabled).toHaveFocus();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  expect(log).toEqual(['Info', 'Info']);
});

// The second title is one word of 9900 letters, which offers no place for a line break.
test.each(['Live', 'Unbreakable'.repeat(900)])('the title has all the room between the items', (title) => {
  const { container } = renderToolbar(400, { count: 2, title });
  const place = page.getByRole('heading').element().parentElement?.getBoundingClientRect();
  const bar = page.getByTestId('bar').element().getBoundingClientRect();
  // One item at the left and two at the right take 3 × 48 = 144 pixels, which leaves 256 for the
  // title, starting right after the first item.
  expect(place).toMatchObject({ x: bar.x + 48, width: 400 - 3 * 48 });
  // Holds only if the long title is cut off within its place and doesn't widen the page.
  expect(container.scrollWidth).toBe(container.clientWidth);
});

// A bar without a title falls back to Mobile, and a settings bar without a section to Settings.
// The third drawing changes the type of component, so the old bar is unmounted as the new one
// comes, and the name of the new one has to last.
test('the bar that was drawn last names the document', () => {
  const { redraw } = render(<Toolbar title="Northgate" />);
  expect(document.title).toBe('Northgate');
  redraw(<Toolbar />);
  expect(document.title).toBe('Mobile');
  redraw(<SettingsToolbar />);
  expect(document.title).toBe('Settings');
  redraw(<SettingsToolbar sectionName="Cameras" />);
  expect(document.title).toBe('Cameras');
});
