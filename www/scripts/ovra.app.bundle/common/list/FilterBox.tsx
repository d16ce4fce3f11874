import { IconButton } from '../buttons/IconButton';
import { Icon } from '../icons/Icon';
import { Icons } from '../icons/Icons';
import styles from './FilterBox.module.css';

type FilterBoxProps = {
  text?: string;
  /** Hears every change, with the whole text as it was typed. */
  onChange?: (text: string) => void;
  className?: string;
};

/** A glyph in the style of the filter box. */
export const FilterBoxIcon = ({ icon }: { icon: string }) => <Icon icon={icon} className={styles.icon} />;

/** Where the user types a text that narrows a list. Its owner holds the text. */
export const FilterBox = ({ text = '', onChange, className }: FilterBoxProps) => (
  <div className={`${styles.box} ${className ?? ''}`}>
    <FilterBoxIcon icon={Icons.search} />
    <input
      type="text"
      aria-label={KZ._('Filter')}
      placeholder={KZ._('Filter')}
      value={text}
      onChange={({ target }) => onChange?.(target.value)}
    />
    {text && (
      <IconButton label={KZ._('Clear filter')} onTap={() => onChange?.('')}>
        <FilterBoxIcon icon={Icons.clear} />
      </IconButton>
    )}
  </div>
);
