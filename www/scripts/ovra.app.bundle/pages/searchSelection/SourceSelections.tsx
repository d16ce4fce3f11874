import { PageSectionItem } from '../../common/pageSections/PageSectionItem';
import textStyles from '../../common/texts.module.css';
import { useStores } from '../../libs/useStores';
import { getListedName } from '../../stores/aggregators/listedItems';
import type { KeptItem } from '../../types/SearchItem';
import { EditIcon } from './EditIcon';
import styles from './SourceSelections.module.css';

type SourceSelectionsProps = {
  /** Translated or not. */
  title: string;
  items?: readonly KeptItem[];
  /** Shown while there are no items. */
  placeholder: string;
  onTap: () => void;
};

/** The chosen sources of one kind. A tap leads to the page on which they are chosen. */
export function SourceSelections({ title, items = [], placeholder, onTap }: SourceSelectionsProps) {
  const names = useStores(() => items.map(getListedName));
  return (
    <PageSectionItem name={title} control={<EditIcon />} onTap={onTap}>
      {items.length === 0 ? (
        placeholder
      ) : (
        <ul className={styles.items}>
          {items.map(({ key }, index) => (
            <li key={key} className={textStyles.oneLine}>
              {names[index]}
            </li>
          ))}
        </ul>
      )}
    </PageSectionItem>
  );
}
