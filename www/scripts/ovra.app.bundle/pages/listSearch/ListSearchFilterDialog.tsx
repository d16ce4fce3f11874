/*
 * Lets the user switch alarms and motion on or off and pick what the events are sorted by. Nothing
 * is kept here: each value is read from ListSearchPageStore, and each tap goes through
 * ListSearchPageActions. There is thus nothing to confirm or undo, and the dialog has a single
 * button, which closes it.
 */
import ListSearchPageActions from '../../actions/ListSearchPageActions';
import { TextButton } from '../../common/buttons/TextButton';
import { Dialog } from '../../common/components/Dialog';
import { Select } from '../../common/components/menus/Select';
import { Checkbox } from '../../common/inputs/Checkbox';
import { useStores } from '../../libs/useStores';
import ListSearchPageStore from '../../stores/ListSearchPageStore';
import { ListSearchSortOptions } from '../../types/ListSearchSortOptions';
import styles from './ListSearchFilterDialog.module.css';

/**
 * These are used as the keys of the selections below, so the key that is picked goes to the action
 * as it is.
 */
const { start, end, duration, type } = ListSearchSortOptions;

/** Chooses which events are listed, and by what they are sorted. The list behind it follows at once. */
export function ListSearchFilterDialog() {
  const { isOpen, filterOptions, sortOption } = useStores(() => ({
    isOpen: ListSearchPageStore.getFilterDialogState(),
    filterOptions: ListSearchPageStore.getFilterOptions(),
    sortOption: ListSearchPageStore.getFilterSortOption(),
  }));
  // An update passes the whole set of options. The spread carries over the other type: if both are
  // on and Alarm is switched off, { alarm: false, motion: true } is passed.
  const { updateFilterOptions, updateFilterSortOption } = ListSearchPageActions;
  return (
    <Dialog
      isOpen={isOpen}
      title={KZ._('Result Filters')}
      buttons={() => <TextButton onTap={close}>{KZ._('Close')}</TextButton>}
      onRequestClose={close}
    >
      <Checkbox
        className={styles.option}
        label={KZ.N_('Alarm')}
        checked={filterOptions.alarm}
        onTap={(alarm) => updateFilterOptions({ ...filterOptions, alarm })}
      />
      <Checkbox
        className={styles.option}
        label={KZ.N_('Motion')}
        checked={filterOptions.motion}
        onTap={(motion) => updateFilterOptions({ ...filterOptions, motion })}
      />
      <h2 className={styles.header}>{KZ._('Sort Options')}</h2>
      <Select
        label={KZ.N_('Sort')}
        selections={[
          { key: start, display: KZ._('Start') },
          { key: end, display: KZ._('End') },
          { key: duration, display: KZ._('Duration') },
          { key: type, display: KZ._('Type') },
        ]}
        value={sortOption}
        onChange={(option) => updateFilterSortOption(option)}
      />
    </Dialog>
  );
}

/**
 * The component may use this constant although it stands below, since it is read when the dialog
 * is drawn, after the module has run.
 */
const close = () => void ListSearchPageActions.showFilterDialog(false);
