import { IconButton } from '../../../common/buttons/IconButton';
import { BusySpinner } from '../../../common/icons/BusySpinner';
import { Icon } from '../../../common/icons/Icon';
import { Icons } from '../../../common/icons/Icons';
import styles from './ServerCheckbox.module.css';

type ServerCheckboxProps = {
  checked?: boolean;
  /** Shows a ring in place of the box, which then takes no taps. The focus stays there. */
  isBusy?: boolean;
  /** The name of the row, which a screen reader says for the box. */
  label: string;
  onTap: () => void;
};

/** The box at the end of a row: whether what the row stands for is in use. */
export const ServerCheckbox = ({ checked = false, isBusy = false, ...others }: ServerCheckboxProps) => (
  <IconButton
    {...others}
    role="checkbox"
    aria-checked={checked}
    aria-busy={isBusy}
    disabled={isBusy}
    className={isBusy ? styles.busy : undefined}
  >
    {isBusy ? (
      <BusySpinner className={styles.ring} />
    ) : (
      <Icon icon={checked ? Icons.checkboxChecked : Icons.checkbox} className={styles.mark} />
    )}
  </IconButton>
);
