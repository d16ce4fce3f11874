/*
 * Ends the log-in editor, with or without saving. Both ways clear the form in UiStateStore and
 * then change the page.
 */
import type * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import UiStateActions from '../../../actions/UiStateActions';
import { PageTypes } from '../../../libs/PageTypes';
import ApplicationStore from '../../../stores/ApplicationStore';
import UiStateStore from '../../../stores/UiStateStore';
import { FormTypes } from '../../../types/FormTypes';
import { getInitialLogin } from './LoginEditData';
import { saveLogin } from './saveLogin';

export function leaveEditor(): void {
  UiStateActions.clearForm(FormTypes.serverLoginEdit);
  ApplicationActions.changePage(ApplicationStore.getPreviousPage() ?? PageTypes.serverDetails);
}

/** Does nothing before something was changed. The page that follows shows how the new log-in fares. */
export function saveAndLeaveEditor(server: KZWEB2.Server): void {
  const { data, isDirty } = UiStateStore.getForm(FormTypes.serverLoginEdit);
  if (!isDirty) return;
  // Fields that the form doesn't hold come from the initial log-in. It is read before leaveEditor
  // clears it, and not awaited, as the vault may take its time.
  void saveLogin(server, { ...getInitialLogin(server), ...data });
  leaveEditor();
}
