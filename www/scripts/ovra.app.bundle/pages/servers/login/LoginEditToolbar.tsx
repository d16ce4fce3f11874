/*
 * Draws the header of the log-in editor. Cancel leaves without saving, and Save hands the recorder
 * to saveAndLeaveEditor, which takes what was typed from the form in UiStateStore, so nothing of
 * it passes through here.
 */
import type * as KZWEB2 from '../../../../api-v2';
import { CancelButton } from '../../../header/CancelButton';
import { SaveButton } from '../../../header/SaveButton';
import { Toolbar } from '../../../header/Toolbar';
import { useStores } from '../../../libs/useStores';
import { follow } from '../../../stores/aggregators/follow';
import UiStateStore from '../../../stores/UiStateStore';
import { FormTypes } from '../../../types/FormTypes';
import { leaveEditor, saveAndLeaveEditor } from './leaveEditor';

export function LoginEditToolbar({ server }: { server?: KZWEB2.Server }) {
  // Without a server there is neither a title nor a Save button, and Cancel still leads away.
  const { title, isDirty } = useStores(() => ({
    title: server && follow(server).name,
    isDirty: UiStateStore.getForm(FormTypes.serverLoginEdit).isDirty,
  }));
  return (
    <Toolbar
      left={[<CancelButton key="cancel" onTap={leaveEditor} />]}
      title={title}
      right={[
        server && <SaveButton key="save" disabled={!isDirty} onTap={() => saveAndLeaveEditor(server)} />,
      ]}
    />
  );
}
