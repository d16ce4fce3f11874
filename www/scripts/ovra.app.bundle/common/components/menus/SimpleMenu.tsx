import { Modal } from '../../../modals/Modal';
import { useLayer } from '../../../modals/useLayer';
import { usePageDimensions } from '../../../modals/usePageDimensions';
import { GlassPane } from '../../gestures/GlassPane';
import { PopUp, type PopUpProps } from './PopUp';

export type SimpleMenuProps = PopUpProps;

/** A menu that pops up where it stands in the page, above everything else. */
export function SimpleMenu(props: SimpleMenuProps) {
  const pageDimensions = usePageDimensions();
  const dismiss = () => props.onDismiss?.();
  useLayer(dismiss);
  return (
    <Modal anchor>
      <GlassPane onTap={dismiss} onPress={dismiss} />
      {/* On a turned phone it finds its place anew. */}
      <PopUp key={Object.values(pageDimensions).join()} {...props} pageDimensions={pageDimensions} />
    </Modal>
  );
}
