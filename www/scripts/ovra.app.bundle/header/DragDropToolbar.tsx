import { panelDrag } from '../libs/video/panelDrag';
import styles from './DragDropToolbar.module.css';

/**
 * Where a panel can be dropped that is being dragged. `DragDropToolbarItems` are drawn into it by the layer that drags
 * the panels, since both share one context of the drag kit.
 */
export const DragDropToolbar = ({ display = true }: { display?: boolean }) =>
  display && <div ref={panelDrag.setToolbar} className={styles.toolbar} />;
