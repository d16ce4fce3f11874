/*
 * Keeps the list of open modals, in which the position of a modal decides its stacking number.
 * Creating, updating and destroying go by the id, and a call that does not fit the list leaves the
 * state untouched. Records are made by `place`, which ties the number to the position.
 */
import ApplicationActions from '../actions/ApplicationActions';
import ModalActions from '../actions/ModalActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import type { ModalContent, ModalData } from '../types/ModalData';

/** Leaves room for what the page itself stacks. */
const LOWEST_STACKING = 1000;

/** The modals above the page, lowest first. */
class ModalStoreModel extends StoreModel<{ modals: readonly ModalData[] }> {
  constructor() {
    super({ modals: [] });
    this.bindListeners({
      onCreateModal: ModalActions.createModal,
      onUpdateModal: ModalActions.updateModal,
      onDestroyModal: ModalActions.destroyModal,
      onResetAllData: ApplicationActions.resetAllData,
    });
  }

  onCreateModal(modal: ModalContent) {
    const { modals } = this.state;
    if (modals.some(({ id }) => id === modal.id)) return this.preventChange();
    // The length before adding is the new position: with two modals open, the third gets 1000 + 2
    // = 1002.
    this.setState({ modals: [...modals, place(modal, modals.length)] });
  }

  onUpdateModal(modal: ModalContent) {
    const { modals } = this.state;
    if (!modals.some(({ id }) => id === modal.id)) return this.preventChange();
    this.setState({
      modals: modals.map((other, position) => (other.id === modal.id ? place(modal, position) : other)),
    });
  }

  onDestroyModal(id: string) {
    const { modals } = this.state;
    const others = modals.filter((modal) => modal.id !== id);
    if (others.length === modals.length) return this.preventChange();
    // `map` passes the index as the second argument, so the modals are numbered afresh without
    // gaps: when the middle one of three goes, the last moves from 1002 to 1001.
    this.setState({ modals: others.map(place) });
  }

  onResetAllData() {
    this.recycle();
  }

  static isModalDisplaying(): boolean {
    return ModalStore.getState().modals.length > 0;
  }

  static getDisplayedModals(): readonly ModalData[] {
    return ModalStore.getState().modals;
  }
}

/** The record of the modal that is the given one from below, counted from 0. */
const place = ({ id, props, anchor }: ModalContent, position: number): ModalData => ({
  id,
  props,
  stacking: LOWEST_STACKING + position,
  ...(anchor && { anchor }),
});

const ModalStore = appFlux.createStore(ModalStoreModel, 'ModalStore');
export default ModalStore;
