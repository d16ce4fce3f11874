import type { ReactNode } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { IconButton } from '../buttons/IconButton';
import { DropdownMenu } from '../components/menus/DropdownMenu';
import { Icons } from '../icons/Icons';
import { ListIcon } from '../list/ListIcon';
import { nameControl } from './nameControl';

type ActionMenuProps = {
  sensor: KZWEB2.SecurityIntegrationsDeviceSensor;
  /** What it offers, translated. */
  name: string;
  title?: string;
  /** Says what is on offer. When that changes, an open menu closes. */
  offer: string;
  children: ReactNode;
};

/** Further things that a sensor can do, behind three dots. */
export function ActionMenu({ sensor, name, title, offer, children }: ActionMenuProps) {
  const isBusy = useStores(() => SecurityIntegrationsStore.isSensorBusy(sensor));
  return (
    <DropdownMenu
      title={title}
      disabled={isBusy}
      subject={offer}
      button={
        <IconButton label={nameControl(name, sensor)}>
          <ListIcon icon={Icons.moreOptionsVert} />
        </IconButton>
      }
    >
      {children}
    </DropdownMenu>
  );
}
