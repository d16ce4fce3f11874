import { classNames } from '../../libs/classNames';
import { Button } from '../buttons/Button';
import { Icon } from '../icons/Icon';
import { Icons } from '../icons/Icons';
import styles from './Checkbox.module.css';

type CheckboxProps = {
  checked?: boolean;
  /** Translated or not. */
  label: string;
  formKey?: string;
  disabled?: boolean;
  /** Asks the owner for the other value. A method, as the callbacks of `Input` are. */
  onTap?(checked: boolean, formKey?: string): void;
  'aria-describedby'?: string;
  className?: string;
};

/** A box to tick, with its words. Its owner holds the flag. */
export const Checkbox = ({ checked = false, label, formKey, onTap, className, ...others }: CheckboxProps) => (
  <Button
    {...others}
    role="checkbox"
    aria-checked={checked}
    className={classNames(styles.checkbox, className)}
    onTap={() => onTap?.(!checked, formKey)}
  >
    <Icon icon={checked ? Icons.checkboxChecked : Icons.checkbox} className={styles.mark} />
    {KZ._(label)}
  </Button>
);
