import { useEffect, useRef } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import ViewActions from '../../actions/ViewActions';
import { Logger } from '../../libs/Logger';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getClientViewForPanelGroup } from '../../libs/video/PanelGroupUtils';
import EditViewPageStore from '../../stores/EditViewPageStore';
import PanelStore from '../../stores/PanelStore';
import ViewStore from '../../stores/ViewStore';
import type { ClientView } from '../../types/ClientView';
import { MessageDialogTypes } from '../../types/MessageDialog';
import { showSavedViewOnLive } from '../../utils/showOnLive';

const logger = Logger.getLogger('EditView');

const { editView } = PanelGroupTypes;

/** Gives what saves the edited view and shows it live. The recorders may take their time to answer. */
export function useSaveView(): () => Promise<void> {
  const isShown = useRef(false);
  const isSaving = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  return async () => {
    if (isSaving.current) return;
    isSaving.current = true;
    const view = await readView();
    isSaving.current = false;
    const name = EditViewPageStore.getEditViewName(); // the user may have typed on
    if (!isShown.current || !name) return;
    if (!view) return ApplicationActions.setSnackbar({ message: KZ._('The view could not be saved.') });
    const keep = () => isShown.current && keepView({ ...view, name });
    if (isOtherView(name)) askForConsent(keep);
    else keep();
  };
}

async function readView(): Promise<ClientView | undefined> {
  try {
    return await getClientViewForPanelGroup('', PanelStore.getContent(editView));
  } catch (reason) {
    logger.error(`Client view from panel group failed: ${reason}`);
    return undefined;
  }
}

const isOtherView = (name: string) =>
  ViewStore.getClientView(name) !== undefined && EditViewPageStore.getEditViewTarget()?.name !== name;

const askForConsent = (onOK: () => void) =>
  ApplicationActions.showMessageDialog({
    message: KZ._('There is another view with this name. Do you wish to overwrite the existing view?'),
    type: MessageDialogTypes.YES_NO,
    onOK,
  });

function keepView(view: ClientView): void {
  ViewActions.updateClientView(view);
  showSavedViewOnLive(view);
}
