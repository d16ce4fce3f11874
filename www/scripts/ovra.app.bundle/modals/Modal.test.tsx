/*
 * Checks modals in a real browser, from the component through the store to the drawn layer. Each
 * test renders modals beside a ModalContainer, without which nothing of their content would
 * appear, and then redraws to see what changes and what stays. Modals reach the store by deferred
 * actions, so most checks after a redraw wait for their outcome.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import { HammerTapWrapper } from '../common/gestures/HammerTapWrapper';
import { stateContainer } from '../stores/container';
import { setPageDimensions } from '../stores/container/common';
import ModalStore from '../stores/ModalStore';
import { Modal } from './Modal';
import { ModalContainer } from './ModalContainer';

const Shown = ({ left, text }: { left: number; text: string }) => (
  <>
    <div style={{ position: 'absolute', top: 40, left }}>
      <Modal anchor>
        <input aria-label={text} />
      </Modal>
    </div>
    <Modal>Elsewhere</Modal>
    <ModalContainer />
  </>
);

test('a modal is drawn where it stands, follows its owner, and goes with it', async () => {
  const { redraw } = render(<Shown left={30} text="First" />);
  const field = page.getByRole('textbox');
  await expect.element(field).toHaveAccessibleName('First');
  await field.fill('typed');
  // Both modals are in the store, but only the first has asked for an anchor. Stacking starts at
  // 1000 and rises by one.
  expect(
    ModalStore.getDisplayedModals().map(({ anchor, stacking }) => [anchor?.className, stacking]),
  ).toEqual([
    ['modal-anchor', 1000],
    [undefined, 1001],
  ]);

  redraw(<Shown left={130} text="Second" />);
  await expect.element(field).toHaveAccessibleName('Second');
  await expect.element(field).toHaveValue('typed');
  // Moving the owner from 30 to 130 tells the container nothing about the place. New page
  // dimensions make it draw again, which measures the anchor anew.
  stateContainer.dispatch(setPageDimensions({ top: 0, left: 0, width: 700, height: 300 }));
  await expect.poll(() => field.element().getBoundingClientRect().left).toBe(130);

  redraw(<ModalContainer />);
  await expect.poll(() => ModalStore.isModalDisplaying()).toBe(false);
  expect(field.query()).toBe(null);
});

test('a modal keeps its taps from the page, and its content when the one beneath it goes', async () => {
  const onTap = vi.fn();
  // When hasLower turns false, the expression still fills its slot among the children, so React
  // keeps the upper modal and its id.
  const draw = (hasLower: boolean) => (
    <>
      <HammerTapWrapper onTap={onTap}>
        <div>
          {hasLower && <Modal>Lower</Modal>}
          <Modal>
            <p>Upper</p>
          </Modal>
        </div>
      </HammerTapWrapper>
      <ModalContainer />
    </>
  );
  const { redraw } = render(draw(true));
  await page.getByText('Upper').click();
  expect(onTap).not.toHaveBeenCalled();

  // Holding on to this very element shows that the layer is restacked from 1001 to 1000 and not
  // built again.
  const layer = page.getByText('Upper').element().parentElement;
  expect(layer).toHaveStyle({ zIndex: '1001' });
  redraw(draw(false));
  await expect.element(layer).toHaveStyle({ zIndex: '1000' });
});
