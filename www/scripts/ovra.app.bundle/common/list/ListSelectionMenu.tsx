import UiStateActions from '../../actions/UiStateActions';
import type { ListSelection } from '../../libs/ListTypes';
import { useStores } from '../../libs/useStores';
import UiStateStore from '../../stores/UiStateStore';

type ListSelectionMenuProps = { id: string; listTypes: readonly ListSelection[] };

/** Chooses what a list shows. */
export function ListSelectionMenu({ id, listTypes }: ListSelectionMenuProps) {
  const selected = useStores([UiStateStore], () => UiStateStore.getListSelection(id));
  return (
    <select
      aria-label={KZ._('Viewing:')}
      value={selected ?? listTypes[0]?.key}
      onChange={({ target }) => UiStateActions.setListSelection({ id, selected: target.value })}
    >
      {listTypes.map(({ key, display }) => (
        <option key={key} value={key}>
          {KZ._(display)}
        </option>
      ))}
    </select>
  );
}
