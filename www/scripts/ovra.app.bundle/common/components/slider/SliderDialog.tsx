import { classNames } from '../../../libs/classNames';
import textStyles from '../../texts.module.css';
import { Dialog } from '../Dialog';
import { Slider } from './Slider';
import styles from './SliderDialog.module.css';

export type SliderDialogProps = {
  title?: string;
  /** Stands beside the slider: the value in words. */
  label?: string;
  min?: number;
  max?: number;
  step?: number;
  /** Where the handle stands. */
  defaultValue?: number;
  /** Called with every value that the handle passes, and once more with the one where it ends. */
  onChange?: (value: number) => void;
  onDismiss?: () => void;
};

/** A slider in a dialog without buttons: what it sets follows the finger. */
export const SliderDialog = ({
  title,
  label,
  min = 0,
  max = 100,
  step = 1,
  defaultValue = 1,
  onChange,
  onDismiss,
}: SliderDialogProps) => (
  <Dialog title={title} onRequestClose={onDismiss}>
    <div className={styles.row}>
      {label && <span className={classNames(textStyles.oneLine, styles.label)}>{label}</span>}
      <Slider
        min={min}
        max={max}
        step={step}
        defaultValue={defaultValue}
        onUpdate={onChange}
        onChange={onChange}
        label={title}
        valueText={label}
      />
    </div>
  </Dialog>
);
