import { Icon } from '../../../common/icons/Icon';
import { Icons } from '../../../common/icons/Icons';
import { Rotator } from '../../../common/icons/Rotator';
import { getPanelPlaces, toStyle } from '../../../libs/video/panelPlaces';
import { useGroupLayout } from '../../../panels/useGroupLayout';
import styles from './pages.module.css';

/** The panels of a page that is yet to come. */
export const PageOutline = ({ groupId }: { groupId: string }) =>
  getPanelPlaces(useGroupLayout(groupId)).map((place) => (
    <div key={`${place.top} ${place.left}`} className={styles.panel} style={toStyle(place)}>
      <Rotator>
        <Icon icon={Icons.refresh} />
      </Rotator>
    </div>
  ));
