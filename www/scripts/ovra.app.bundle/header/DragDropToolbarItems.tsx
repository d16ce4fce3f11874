/*
 * Offers the places in the tool bar where a dragged panel can be dropped. What is being dragged
 * comes from the context of the drag kit and decides which places there are: clearing is open to
 * any panel, pushing needs a camera and the permission for it. Both are a `ToolbarTarget`, which
 * ties the drop handler to an ordinary item.
 */
import { useDndContext } from '@dnd-kit/core';
import { Icons } from '../common/icons/Icons';
import { classNames } from '../libs/classNames';
import { useStores } from '../libs/useStores';
import type { PanelDragItem } from '../panels/dragdrop/PanelDragItem';
import { type PanelTarget, usePanelTarget } from '../panels/dragdrop/usePanelTarget';
import { may } from '../stores/aggregators/may';
import { clearPanel } from '../utils/clearPanel';
import { offerToDisplays } from '../utils/offerToDisplays';
import styles from './DragDropToolbar.module.css';
import { ToolbarItem } from './ToolbarItem';

/** What a panel can be dropped on in the tool bar. */
export function DragDropToolbarItems() {
  // Undefined while nothing is dragged. The type is stated here because the drag kit doesn't know
  // what its data hold.
  const dragged: PanelDragItem | undefined = useDndContext().active?.data.current?.item;
  // Asked within `useStores`, so the answer follows the stores during a drag. A panel without a
  // camera can't be pushed.
  const canPush = useStores(() => dragged?.camera !== undefined && may('push', dragged.camera));
  return (
    <>
      <DismissDragDropToolbarItem />
      {canPush && <VideoPushDragDropToolbarItem />}
    </>
  );
}

/** Empties the panel that is dropped here. */
const DismissDragDropToolbarItem = () => (
  <ToolbarTarget icon={Icons.delete} name={KZ._('Clear')} className={styles.dismiss} onDrop={clearPanel} />
);

/** Offers the dropped camera to other displays. */
const VideoPushDragDropToolbarItem = () => (
  <ToolbarTarget
    icon={Icons.videoPush}
    name={KZ._('Video Push')}
    className={styles.videoPush}
    onDrop={({ camera }) => camera && offerToDisplays(camera)}
  />
);

type ToolbarTargetProps = PanelTarget & { icon: string; className?: string };

/**
 * The name and the drop handler stay together in `target` for the hook. The wrapping element is
 * what receives the panel; the item inside has no tap handler and just shows icon and name.
 */
function ToolbarTarget({ icon, className, ...target }: ToolbarTargetProps) {
  const { ref, isOver } = usePanelTarget(icon, target);
  return (
    <div ref={ref} className={classNames(styles.target, className)} data-over={isOver || undefined}>
      <ToolbarItem icon={icon} title={target.name} />
    </div>
  );
}
