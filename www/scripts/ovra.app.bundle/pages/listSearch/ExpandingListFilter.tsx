/*
 * Draws the filter box of a list beside a button. The id ties the box to the list whose text it
 * filters, and a tap on the button is handed to the caller, who decides what opens.
 */
import { IconButton } from '../../common/buttons/IconButton';
import { Icons } from '../../common/icons/Icons';
import { FilterBoxIcon } from '../../common/list/FilterBox';
import { ListFilter } from '../../common/list/ListFilter';
import styles from './ExpandingListFilter.module.css';

type ExpandingListFilterProps = { id: string; onExpandIconTap: () => void };

/** The filter box of a list, with a button that leads to further filters. */
export const ExpandingListFilter = ({ id, onExpandIconTap }: ExpandingListFilterProps) => (
  <div className={styles.filter}>
    <ListFilter id={id} className={styles.box} />
    <IconButton label={KZ._('Result Filters')} aria-haspopup="dialog" onTap={onExpandIconTap}>
      <FilterBoxIcon icon={Icons.arrowDown} />
    </IconButton>
  </div>
);
