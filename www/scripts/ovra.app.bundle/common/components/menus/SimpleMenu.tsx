import { Modal } from '../../../modals/Modal';
import { useLayer } from '../../../modals/useLayer';
import { GlassPane } from '../../gestures/GlassPane';
import { PopUp, type PopUpProps } from './PopUp';

export type SimpleMenuProps = PopUpProps;

/** A menu that pops up where it stands in the page, above everything else. */
export function SimpleMenu(props: SimpleMenuProps) {
  const dismiss = () => props.onDismiss?.();
  useLayer(dismiss);
  return (
    <Modal anchor>
      <GlassPane onTap={dismiss} onPress={dismiss} />
      <PopUp {...props} />
    </Modal>
  );
}
