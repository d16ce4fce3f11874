import UiStateActions from '../../actions/UiStateActions';
import type { ListOption } from '../../libs/ListTypes';
import { useStores } from '../../libs/useStores';
import { ButtonMenu } from './ButtonMenu';
import { getChosenServer } from './listState';

type ListSelectionMenuProps = { id: string; listTypes: readonly ListOption[] };

/** Chooses what a list shows. A recorder stays the choice while it is out of reach, when the list doesn't offer it. */
export function ListSelectionMenu({ id, listTypes }: ListSelectionMenuProps) {
  const server = useStores(() => getChosenServer(id));
  const isOffered = listTypes.some(({ key }) => key === server?.key);
  return (
    <ButtonMenu
      id={id}
      options={server && !isOffered ? [...listTypes, server] : listTypes}
      text={KZ._('Viewing: {0}')}
      onSelect={(selected) => UiStateActions.setListSelection({ id, selected })}
    />
  );
}
