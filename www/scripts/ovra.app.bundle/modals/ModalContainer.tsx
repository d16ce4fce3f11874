import { useSyncExternalStore } from 'react';
import ModalStore from '../stores/ModalStore';
import { ModalRender } from './ModalRender';
import { usePageDimensions } from './usePageDimensions';

const listen = (onChange: () => void) => ModalStore.listen(onChange);

/** Draws every modal above the page. The application has one. */
export function ModalContainer() {
  // Not `useStores`, which would compare all that is drawn in the modals: this list only changes when it must.
  const modals = useSyncExternalStore(listen, ModalStore.getDisplayedModals);
  // On a page of another size the anchors lie elsewhere.
  usePageDimensions();

  return (
    <div>
      {modals.map(({ id, anchor, stacking, props }) => (
        <ModalRender key={`modal-${id}`} anchor={anchor} stacking={stacking}>
          {props.children}
        </ModalRender>
      ))}
    </div>
  );
}
