import { useState } from 'react';
import { TextButton } from '../../common/buttons/TextButton';
import { Dialog } from '../../common/components/Dialog';
import { listAddressesToUpdate } from '../../stores/aggregators/reachesPhone';
import styles from './UpdateWebservicesDialog.module.css';

type UpdateWebservicesDialogProps = {
  /** Whether the list has something that can't reach this phone. What it gets later opens no dialog. */
  isDue: boolean;
};

/** Tells once, when the page opens, which web services are too old to notify this phone. */
export function UpdateWebservicesDialog({ isDue }: UpdateWebservicesDialogProps) {
  const [addresses, setAddresses] = useState(() => (isDue ? listAddressesToUpdate() : []));
  if (addresses.length === 0) return null;
  const close = () => setAddresses([]);
  return (
    <Dialog
      title={KZ._('Update Webservices')}
      buttons={() => <TextButton onTap={close}>{KZ._('Ok')}</TextButton>}
      onRequestClose={close}
    >
      <p>
        {KZ._(
          'The following web services need updated to at least 23.9.0 in order to receive push notifications',
        )}
      </p>
      <ul className={styles.addresses}>
        {addresses.map((address) => (
          <li key={address}>{address}</li>
        ))}
      </ul>
    </Dialog>
  );
}
