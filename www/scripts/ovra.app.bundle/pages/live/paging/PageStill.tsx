import { getPanelPlaces } from '../../../libs/video/panelPlaces';
import { StillFrame } from '../../../panels/StillFrame';
import { useGroupLayout } from '../../../panels/useGroupLayout';
import styles from './pages.module.css';

/** Pixels. It is seen for a moment, and on the move. */
const MAX_SIZE = 200;

/** A copy of what the panels show at the moment in which this is first drawn. */
export const PageStill = ({ groupId }: { groupId: string }) =>
  getPanelPlaces(useGroupLayout(groupId)).map(({ top, left, width, height }, slot) => (
    <div
      key={`${top} ${left}`}
      className={styles.panel}
      style={{ top: `${top}%`, left: `${left}%`, width: `${width}%`, height: `${height}%` }}
    >
      <StillFrame groupId={groupId} slot={slot} maxSize={MAX_SIZE} />
    </div>
  ));
