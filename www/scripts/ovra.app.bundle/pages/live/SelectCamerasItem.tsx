import { ContextMenuItem } from '../../common/components/ContextMenuItem';
import type { GroupItemProps } from '../../contextmenu/ItemProps';
import { useStores } from '../../libs/useStores';
import { canPickCamera, openCameraPicker } from '../cameras/openCameraPicker';

/** Lets the user pick a camera for a panel, as long as there are any. */
export function SelectCamerasItem({ groupId, slot, onTap }: GroupItemProps & { slot: number }) {
  const canSelectCamera = useStores(canPickCamera);
  const pick = () => {
    onTap?.();
    openCameraPicker(groupId, slot);
  };
  return canSelectCamera && <ContextMenuItem content={KZ._('Select Camera')} onTap={pick} />;
}
