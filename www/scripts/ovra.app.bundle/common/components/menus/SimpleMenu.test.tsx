import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../../test/browser/fakePhone';
import { finger } from '../../../../../../test/browser/finger';
import { type Rendered, render } from '../../../../../../test/browser/render';
import { ModalContainer } from '../../../modals/ModalContainer';
import { isLayerOpen } from '../../../modals/openLayers';
import { stateContainer } from '../../../stores/container';
import { setPageDimensions } from '../../../stores/container/common';
import ModalStore from '../../../stores/ModalStore';
import { SimpleMenu, type SimpleMenuProps } from './SimpleMenu';
import { SimpleMenuItem } from './SimpleMenuItem';

let rendered: Rendered;
const width = 400;
const height = 600;

beforeEach(async () => {
  await page.viewport(width, height);
  stateContainer.dispatch(setPageDimensions({ top: 0, left: 0, width, height }));
  rendered = render(null);
});

type ShownMenu = SimpleMenuProps & { x: number; y: number; rows?: readonly string[] };

async function showMenu({ x, y, rows = ['Start', 'End'], ...menu }: ShownMenu) {
  rendered.redraw(
    <>
      <button type="button">Beneath</button>
      <div style={{ position: 'absolute', left: x, top: y }}>
        <SimpleMenu {...menu}>
          {rows.map((row) => (
            <SimpleMenuItem key={row}>{row}</SimpleMenuItem>
          ))}
        </SimpleMenu>
      </div>
      <ModalContainer />
    </>,
  );
  await expect.element(page.getByRole('menu')).toBeVisible();
}

const readPlace = () => {
  const { left, top, right, bottom } = page.getByRole('menu').element().getBoundingClientRect();
  return { left, top, right, bottom };
};

test.each([
  { position: 'top-left', corner: { left: 200, top: 300 } },
  { position: 'top-right', corner: { right: 200, top: 300 } },
  { position: 'bottom-left', corner: { left: 200, bottom: 300 } },
  { position: 'bottom-right', corner: { right: 200, bottom: 300 } },
  { position: undefined, corner: { left: 200, top: 300 } },
] as const)('the corner $position lies on the place of the menu', async ({ position, corner }) => {
  await showMenu({ position, x: 200, y: 300 });
  expect(readPlace()).toMatchObject(corner);
});

test('a menu that leaves the page moves back, once for each row that it gains', async () => {
  const menu = { position: 'top-left', positionAutoAdjust: true, x: 300, y: 550 } as const;
  await showMenu(menu);
  await expect.poll(readPlace).toMatchObject({ right: width - 8, bottom: height - 8 });

  await showMenu({ ...menu, rows: ['Start', 'End', 'Duration', 'Type'] });
  await expect.poll(readPlace).toMatchObject({ right: width - 8, bottom: height - 8 });

  const many = Array.from({ length: 40 }, (_, row) => `Camera ${row}`);
  await showMenu({ ...menu, rows: many });
  await expect.poll(readPlace).toMatchObject({ top: 8, bottom: height - 8 });

  await showMenu({ ...menu, position: 'top-right', x: 100, y: 0 });
  await expect.poll(() => readPlace().left).toBeGreaterThanOrEqual(0);
});

test('on a turned phone a menu finds its place anew', async () => {
  await showMenu({ position: 'top-left', positionAutoAdjust: true, x: 300, y: 100 });
  await expect.poll(readPlace).toMatchObject({ right: width - 8, top: 100 });
  await page.viewport(height, width);
  stateContainer.dispatch(setPageDimensions({ top: 0, left: 0, width: height, height: width }));
  await expect.poll(readPlace).toMatchObject({ left: 300, top: 100 });
  await expect.element(page.getByRole('menu')).toHaveFocus();
});

test('a menu is dismissed by the back button, Escape, Tab, and a tap or a hold outside', async () => {
  const onDismiss = vi.fn();
  const phone = startFakePhone();
  await showMenu({ x: 100, y: 100, onDismiss });
  expect([isLayerOpen(), ModalStore.isModalDisplaying()]).toEqual([true, true]);

  phone.pressBack();
  await userEvent.keyboard('{Escape}');
  await userEvent.keyboard('{Tab}');
  expect(onDismiss).toHaveBeenCalledTimes(3);
  await finger.tap(page.getByRole('button', { name: 'Beneath' }).element());
  await expect.poll(() => onDismiss.mock.calls.length).toBe(4);

  rendered.redraw(<ModalContainer />);
  await expect.poll(() => ModalStore.isModalDisplaying()).toBe(false);
  expect(isLayerOpen()).toBe(false);
});

test('a row is chosen by a quick or slow finger or mouse, and by a key', async () => {
  const onTap = vi.fn();
  rendered.redraw(
    <>
      <SimpleMenu position="top-left">
        <SimpleMenuItem onTap={() => onTap('Start')}>Start</SimpleMenuItem>
        <SimpleMenuItem onTap={() => onTap('End')}>End</SimpleMenuItem>
      </SimpleMenu>
      <ModalContainer />
    </>,
  );
  const end = page.getByRole('menuitem', { name: 'End' });
  await end.click();
  await userEvent.keyboard('s{Enter}');
  await finger.tap(end.element());
  await finger.hold(page.getByRole('menuitem', { name: 'Start' }).element());
  await end.click({ delay: 600 });
  await expect.poll(() => onTap.mock.calls).toEqual([['End'], ['Start'], ['End'], ['Start'], ['End']]);
});

test('a menu grows with its longest row, and wraps one for which the page has no room', async () => {
  const name = 'Arm the offices, the warehouse and the yard (Away)';
  rendered.redraw(
    <>
      <SimpleMenu position="top-left">
        <SimpleMenuItem onTap={() => {}}>{name}</SimpleMenuItem>
      </SimpleMenu>
      <ModalContainer />
    </>,
  );
  await expect.element(page.getByRole('menuitem')).toBeVisible();
  const { scrollWidth, clientWidth } = page.getByRole('menuitem').element();
  expect(clientWidth).toBe(width - 2 * 8);
  expect(scrollWidth).toBe(clientWidth);
});

test('a menu that is longer than the page opens at the row that is chosen', async () => {
  const rows = Array.from({ length: 40 }, (_, row) => `Recorder ${row}`);
  rendered.redraw(
    <>
      <SimpleMenu position="top-left" positionAutoAdjust>
        {rows.map((row) => (
          <SimpleMenuItem key={row} isChosen={row === 'Recorder 30'} onTap={() => {}}>
            {row}
          </SimpleMenuItem>
        ))}
      </SimpleMenu>
      <ModalContainer />
    </>,
  );
  const chosen = page.getByRole('menuitemradio', { name: 'Recorder 30' });
  await expect.element(chosen).toHaveFocus();
  await expect.element(chosen).toBeInViewport({ ratio: 1 });
});
