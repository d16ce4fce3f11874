/*
 * Draws one line of the details dialog, with the panel's number as people count it, the name of
 * what it shows and the name of the server that this comes from.
 */
import type * as KZWEB2 from '../../../api-v2';
import { DialogLine } from '../../common/components/DialogLine';
import textStyles from '../../common/texts.module.css';
import { classNames } from '../../libs/classNames';
import { useStores } from '../../libs/useStores';
import { follow } from '../../stores/aggregators/follow';
import styles from './ViewDetailsDialogItem.module.css';

type ViewDetailsDialogItemProps = {
  /** The panel, counted from 0. */
  index: number;
  /**
   * Left out when nothing was found for the panel; both texts then fall back to the dash.
   */
  instance?: KZWEB2.Camera | KZWEB2.AudioDevice;
};

const NOTHING = '-';

/** A panel of a view, and what it shows. */
export const ViewDetailsDialogItem = ({ index, instance }: ViewDetailsDialogItemProps) => (
  <DialogLine className={styles.line}>
    <span className={styles.number}>{index + 1}</span>
    <span className={styles.texts}>
      <span className={textStyles.oneLine}>{instance?.name ?? NOTHING}</span>
      <span className={classNames(textStyles.oneLine, styles.server)}>
        {useStores(() => instance && follow(instance.server).name) ?? NOTHING}
      </span>
    </span>
  </DialogLine>
);
