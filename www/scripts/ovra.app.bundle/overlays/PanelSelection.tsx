import { Button } from '../common/buttons/Button';
import { CheckboxIcon } from '../common/icons/CheckboxIcon';
import textStyles from '../common/texts.module.css';
import { markAbove } from '../libs/markAbove';
import styles from './PanelSelection.module.css';

const takeTop = markAbove('data-takes-top', (pane) => pane.parentElement);

type PanelSelectionProps = {
  /** What is chosen with the panel. */
  name: string;
  /** Where it belongs, which is shown. */
  label?: string;
  selected?: boolean;
  onTap: () => void;
};

/** A box to tick that covers a whole panel. */
export const PanelSelection = ({ name, label = '', selected = false, onTap }: PanelSelectionProps) => (
  <Button
    role="checkbox"
    aria-checked={selected}
    label={label ? `${name}, ${label}` : name}
    disableAction
    ref={takeTop}
    className={styles.pane}
    onTap={onTap}
  >
    <span className={styles.header}>
      <CheckboxIcon selected={selected} />
      <span className={textStyles.oneLine}>{label}</span>
    </span>
  </Button>
);
