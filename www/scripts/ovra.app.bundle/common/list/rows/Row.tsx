import { type CSSProperties, memo, type Ref, useCallback, useId } from 'react';
import { isSame } from '../../../libs/useStores';
import { useTexts } from '../../../libs/useTexts';
import { KeepOwner } from '../../../modals/KeepOwner';
import { stateContainer } from '../../../stores/container';
import { toggleExpandListItems } from '../../../stores/container/list';
import { IconButton } from '../../buttons/IconButton';
import { Icon } from '../../icons/Icon';
import { Icons } from '../../icons/Icons';
import type { ListEntry } from '../ListEntry';
import type { OpenRow } from './listOpenRows';
import styles from './Row.module.css';
import { RowName } from './RowName';
import type { RowsInUse } from './RowsInUse';

type RowProps = {
  ref: Ref<HTMLLIElement>;
  listId: string;
  row: OpenRow;
  index: number;
  /** Where the row stands in the list, when the rows before it aren't drawn. In pixels. */
  top?: number;
  /** Where it doesn't follow the content. In pixels. */
  height?: number;
  inUse: RowsInUse;
};

/** Rows below this depth are no further in. */
const DEEPEST = 4;

/** The place of one record in a list, with what the list itself adds to it. */
export const Row = memo(({ ref, listId, row, index, top, height, inUse }: RowProps) => {
  useTexts();
  const { id, entry, depth, position, siblings, isExpanded } = row;
  const nameId = useId();
  const keep = useCallback(() => inUse.use(id), [inUse, id]);
  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: a list item does have a level, and browsers tell it
    <li
      ref={ref}
      className={styles.row}
      style={{ '--depth': Math.min(depth, DEEPEST), top, height } as CSSProperties}
      data-index={index}
      data-aside={top !== undefined || undefined}
      data-fixed={height !== undefined || undefined}
      aria-level={depth + 1}
      aria-posinset={position}
      aria-setsize={siblings}
    >
      <div className={styles.content}>
        <KeepOwner value={keep}>
          <RowName value={nameId}>
            <Content entry={entry} listId={listId} isExpanded={isExpanded} />
          </RowName>
        </KeepOwner>
      </div>
      {hasChildren(entry) && (
        <IconButton
          label={isExpanded ? KZ._('Collapse') : KZ._('Expand')}
          aria-expanded={isExpanded}
          aria-describedby={nameId}
          onTap={() => toggle(listId, entry)}
        >
          <Icon icon={isExpanded ? Icons.arrowUp : Icons.arrowDown} />
        </IconButton>
      )}
    </li>
  );
});

type ContentProps = { entry: ListEntry; listId: string; isExpanded: boolean };

/** What the list's owner draws. */
const Content = memo(
  ({ entry, listId, isExpanded }: ContentProps) => {
    useTexts();
    return entry.content(entry, listId, isExpanded, () => toggle(listId, entry));
  },
  (one, other) =>
    one.listId === other.listId &&
    one.isExpanded === other.isExpanded &&
    isSameRecord(one.entry, other.entry),
);

const toggle = (listId: string, { key }: ListEntry) =>
  void stateContainer.dispatch(toggleExpandListItems(listId, [key]));

/** What lies below a record are rows of their own. */
const isSameRecord = (one: ListEntry, other: ListEntry) =>
  one === other || isSame({ ...one, children: hasChildren(one) }, { ...other, children: hasChildren(other) });

const hasChildren = ({ children }: ListEntry) => children !== undefined && children.length > 0;
