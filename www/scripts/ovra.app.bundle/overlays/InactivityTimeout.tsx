import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import styles from './InactivityTimeout.module.css';
import type { OverlayProps } from './OverlayProps';

/** Covers the panel while video stands still since nobody has touched the device. */
export function InactivityTimeout({ children }: Partial<OverlayProps>) {
  const isStopped = useStores(ApplicationStore.getInactivityDialogState);
  return (
    <>
      {isStopped && <div className={styles.cover}>{KZ._('Inactivity Timeout')}</div>}
      {children}
    </>
  );
}
