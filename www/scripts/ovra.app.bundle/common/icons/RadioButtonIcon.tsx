import { classNames } from '../../libs/classNames';
import { Icon } from './Icon';
import { Icons } from './Icons';
import styles from './RadioButtonIcon.module.css';

type RadioButtonIconProps = { selected?: boolean; className?: string };

/** The mark of a row of which one of several can be chosen. */
export const RadioButtonIcon = ({ selected = false, className }: RadioButtonIconProps) => (
  <span className={classNames(styles.radio, className)} data-selected={selected || undefined}>
    <Icon icon={selected ? Icons.radioButtonChecked : Icons.radioButtonUnchecked} />
  </span>
);
