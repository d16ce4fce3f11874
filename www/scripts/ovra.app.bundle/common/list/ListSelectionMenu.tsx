import UiStateActions from '../../actions/UiStateActions';
import type { ListOption } from '../../libs/ListTypes';
import { ButtonMenu } from './ButtonMenu';

type ListSelectionMenuProps = { id: string; listTypes: readonly ListOption[] };

/** Chooses what a list shows. */
export const ListSelectionMenu = ({ id, listTypes }: ListSelectionMenuProps) => (
  <ButtonMenu
    id={id}
    options={listTypes}
    text={KZ._('Viewing: {0}')}
    onSelect={(selected) => UiStateActions.setListSelection({ id, selected })}
  />
);
