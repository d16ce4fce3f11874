/*
 * Draws a row with a checkbox, the name of the recorder and the name of the microphone. The tick
 * is not kept here: the parent passes it in and hears of a tap through onTap. The recorder's name
 * is read through useStores, while the microphone's comes straight from the object that was
 * passed.
 */
import type * as KZWEB2 from '../../api-v2';
import { Button } from '../common/buttons/Button';
import { CheckboxIcon } from '../common/icons/CheckboxIcon';
import { Icons } from '../common/icons/Icons';
import { ListIcon } from '../common/list/ListIcon';
import textStyles from '../common/texts.module.css';
import { useStores } from '../libs/useStores';
import { follow } from '../stores/aggregators/follow';
import styles from './AudioSelection.module.css';

type AudioSelectionProps = {
  audioDevice: KZWEB2.AudioDevice;
  /**
   * Left out, the row is drawn unticked, and a tap alone doesn't change that.
   */
  selected?: boolean;
  onTap?: () => void;
};

/** A row in which a microphone can be ticked. */
export const AudioSelection = ({ audioDevice, selected = false, onTap }: AudioSelectionProps) => (
  <div className={styles.ground}>
    <Button role="checkbox" aria-checked={selected} className={styles.row} onTap={onTap}>
      <CheckboxIcon selected={selected} className={styles.box} />
      <span className={styles.texts}>
        <span className={textStyles.oneLine}>{useStores(() => follow(audioDevice.server).name)}</span>
        <span className={`${textStyles.oneLine} ${styles.device}`}>{audioDevice.name}</span>
      </span>
      <ListIcon icon={Icons.speakerOn} />
    </Button>
  </div>
);
