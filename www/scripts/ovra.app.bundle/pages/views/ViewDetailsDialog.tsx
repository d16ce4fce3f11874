import * as KZWEB2 from '../../../api-v2';
import { TextButton } from '../../common/buttons/TextButton';
import { Dialog } from '../../common/components/Dialog';
import { useStores } from '../../libs/useStores';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import CameraStore from '../../stores/CameraStore';
import styles from './ViewDetailsDialog.module.css';
import { ViewDetailsDialogItem } from './ViewDetailsDialogItem';

/** More than any view has. A damaged reply may name a number that no page could draw. */
const MOST_PANELS = 256;

type ViewDetailsDialogProps = { display: boolean; view: KZWEB2.View; onDismiss: () => void };

/** Says what each panel of a view shows. */
export const ViewDetailsDialog = ({ display, view, onDismiss }: ViewDetailsDialogProps) => (
  <Dialog
    isOpen={display}
    title={view.name}
    className={styles.dialog}
    buttons={() => <TextButton onTap={onDismiss}>{KZ._('OK')}</TextButton>}
    onRequestClose={onDismiss}
  >
    <ViewDetails view={view} />
  </Dialog>
);

function ViewDetails({ view }: { view: KZWEB2.View }) {
  const instances = useStores(() =>
    Array.from({ length: Math.min(view.layout, MOST_PANELS) }, (_, slot) => findInstance(view, slot)),
  );
  return instances.map((instance, slot) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a panel is known by its number.
    <ViewDetailsDialogItem key={slot} index={slot} instance={instance} />
  ));
}

/**
 * What a panel shows: the first of its items that a recorder has, as on the live page. The view's sound is told with
 * the first panel, if that has nothing else.
 */
function findInstance({ items }: KZWEB2.View, slot: number): KZWEB2.Camera | KZWEB2.AudioDevice | undefined {
  const inSlot = items.filter(({ slotIndex }) => slotIndex === slot);
  const seen = inSlot.filter(({ type }) => type !== KZWEB2.AudioDevice);
  for (const { type, serverInstance, id } of seen.length > 0 ? seen : inSlot) {
    const instance =
      serverInstance &&
      (type === KZWEB2.Camera
        ? CameraStore.getSourceCameraById(serverInstance, id)
        : type === KZWEB2.AudioDevice && AudioDeviceStore.getAudioDevice(serverInstance, id));
    if (instance) return instance;
  }
  return undefined;
}
