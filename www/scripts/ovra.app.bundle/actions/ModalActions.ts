import { appFlux } from '../libs/appFlux';
import type { ModalContent } from '../types/ModalData';

/** What is drawn above the page. Fire these deferred: modals come and go while the interface is being drawn. */
class ModalActionSet {
  createModal(modal: ModalContent) {
    return modal;
  }

  updateModal(modal: ModalContent) {
    return modal;
  }

  destroyModal(id: string) {
    return id;
  }
}

const ModalActions = appFlux.createActions(ModalActionSet, 'ModalActions');
export default ModalActions;
