import type * as KZWEB2 from '../../../../api-v2';
import { CancelButton } from '../../../header/CancelButton';
import { SaveButton } from '../../../header/SaveButton';
import { Toolbar } from '../../../header/Toolbar';
import { useStores } from '../../../libs/useStores';
import UiStateStore from '../../../stores/UiStateStore';
import { FormTypes } from '../../../types/FormTypes';
import { leaveEditor, saveAndLeaveEditor } from './leaveEditor';

export function LoginEditToolbar({ server }: { server?: KZWEB2.Server }) {
  const { isDirty } = useStores(() => UiStateStore.getForm(FormTypes.serverLoginEdit));
  return (
    <Toolbar
      left={[<CancelButton key="cancel" onTap={leaveEditor} />]}
      title={server?.name}
      right={[
        server && <SaveButton key="save" disabled={!isDirty} onTap={() => saveAndLeaveEditor(server)} />,
      ]}
    />
  );
}
