/*
 * Shows the receiving switch and the name from the store, and opens the name dialog where one is
 * needed. Changes go through `VideoPushActions` and come back through the store, so the section
 * itself remembers only what opened the dialog.
 */
import { useState } from 'react';
import VideoPushActions from '../../actions/VideoPushActions';
import { PageSection } from '../../common/pageSections/PageSection';
import { PageSectionEditableItem } from '../../common/pageSections/PageSectionEditableItem';
import { PageSectionToggleItem } from '../../common/pageSections/PageSectionToggleItem';
import { useStores } from '../../libs/useStores';
import VideoPushStore from '../../stores/VideoPushStore';
import { VideoPushNameDialog } from './VideoPushNameDialog';

/** Whether others may send video to this device, and under which name they find it. */
export function VideoPushSection() {
  const { isReceiving, name } = useStores(() => ({
    isReceiving: VideoPushStore.getReceivingEnabled(),
    name: VideoPushStore.getName(),
  }));
  // Undefined while the dialog is closed. "switch" makes OK turn on receiving too, "name" changes
  // the name alone. Closing unmounts the dialog, so its field starts with the stored name next
  // time.
  const [openedBy, setOpenedBy] = useState<'switch' | 'name'>();

  /** Without a name nobody would find this device, so the user is asked for one first. */
  const toggle = () => {
    // Off and without a name, nothing is set until the dialog's OK. Turning off never asks, even
    // without a name.
    if (!isReceiving && !name) setOpenedBy('switch');
    else VideoPushActions.setReceivingEnabled(!isReceiving);
  };
  return (
    <PageSection header={KZ.N_('Video Push')}>
      <PageSectionToggleItem name={KZ.N_('Receive Display')} active={isReceiving} onToggle={toggle}>
        {KZ._('Allow video push sent from another client.')}
      </PageSectionToggleItem>
      <PageSectionEditableItem name={KZ.N_('Display Name')} value={name} onTap={() => setOpenedBy('name')}>
        {name || KZ._('Set a display name')}
      </PageSectionEditableItem>
      {openedBy && (
        <VideoPushNameDialog
          name={name}
          isReceiving={isReceiving}
          startsReceiving={openedBy === 'switch'}
          onClose={() => setOpenedBy(undefined)}
        />
      )}
    </PageSection>
  );
}
