/*
 * Gives the page its title and a cancel button, which clears the stored form before leaving, so
 * that the entries aren't kept for later.
 */
import UiStateActions from '../../../actions/UiStateActions';
import { CancelButton } from '../../../header/CancelButton';
import { Toolbar } from '../../../header/Toolbar';
import { FormTypes } from '../../../types/FormTypes';
import { leaveForm } from './leaveForm';

function cancel() {
  UiStateActions.clearForm(FormTypes.serverStartPageAdd);
  leaveForm();
}

export const AddServerPageToolbar = () => (
  <Toolbar left={[<CancelButton key="cancel" onTap={cancel} />]} title={KZ._('Add Server')} />
);
