/*
 * Checks the order, the numbering and the change notices of the modal list through its actions.
 * Each test starts with the modals a, b and c, created in that order after a reset.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import ApplicationActions from '../actions/ApplicationActions';
import ModalActions from '../actions/ModalActions';
import ModalStore from './ModalStore';

const modals = () => ModalStore.getDisplayedModals();

beforeEach(() => {
  ApplicationActions.resetAllData();
  for (const id of ['a', 'b', 'c']) {
    ModalActions.createModal({ id, props: { children: id }, anchor: document.body });
  }
});

test('modals are stacked as they came, and close up when one goes', () => {
  expect(modals().map(({ id, stacking }) => [id, stacking])).toEqual([
    ['a', 1000],
    ['b', 1001],
    ['c', 1002],
  ]);
  ModalActions.destroyModal('b');
  expect(modals().map(({ id, stacking }) => [id, stacking])).toEqual([
    ['a', 1000],
    ['c', 1001],
  ]);
  ApplicationActions.resetAllData();
  expect(ModalStore.isModalDisplaying()).toBe(false);
});

test('a change keeps the place of a modal, and drops an anchor that is not given again', () => {
  ModalActions.updateModal({ id: 'b', props: { children: 'new' } });
  // Strict equality also fails on an `anchor` key that holds `undefined`, so the key itself must
  // be gone.
  expect(modals()[1]).toStrictEqual({ id: 'b', props: { children: 'new' }, stacking: 1001 });
});

test('what does not fit the list changes nothing', () => {
  const before = modals();
  const onChange = vi.fn();
  // `listen` returns the function that unsubscribes, which runs when the test ends, whether it
  // passes or not.
  onTestFinished(ModalStore.listen(onChange));
  ModalActions.createModal({ id: 'a', props: { children: 'second' } });
  ModalActions.updateModal({ id: 'd', props: {} });
  ModalActions.destroyModal('d');
  expect(onChange).not.toHaveBeenCalled();
  // The same array, not just an equal one.
  expect(modals()).toBe(before);
});
