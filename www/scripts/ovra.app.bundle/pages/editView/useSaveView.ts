import { isEqual } from 'es-toolkit';
import { useEffect, useRef } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import EditViewPageActions from '../../actions/EditViewPageActions';
import ViewActions from '../../actions/ViewActions';
import { Logger } from '../../libs/Logger';
import { PageTypes } from '../../libs/PageTypes';
import { getClientViewForPanelGroup } from '../../libs/video/getClientViewForPanelGroup';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { type PanelGroupContent, toClientView } from '../../libs/video/PanelGroupUtils';
import ApplicationStore from '../../stores/ApplicationStore';
import EditViewPageStore from '../../stores/EditViewPageStore';
import PanelStore from '../../stores/PanelStore';
import ViewStore from '../../stores/ViewStore';
import type { ClientView } from '../../types/ClientView';
import { MessageDialogTypes } from '../../types/MessageDialog';
import { showSavedViewOnLive } from '../../utils/showOnLive';

const logger = Logger.getLogger('EditView');

const { editView } = PanelGroupTypes;

/** Under which name the user edits a view, and which it has had so far; a new one has none. */
type Editing = { name: string; savedName: string | undefined };

const readEditing = (): Editing => ({
  name: EditViewPageStore.getEditViewName(),
  savedName: EditViewPageStore.getEditViewTarget()?.name,
});

/** The panels are emptied as soon as the user leaves, a moment before the page goes. */
const isEditing = () => ApplicationStore.getCurrentPageInfo().pageId === PageTypes.editView;

/**
 * Gives what saves the edited view and shows it live. The recorders may take their time to answer. Who leaves the page meanwhile
 * finds the view among the others, and stays where they are.
 */
export function useSaveView(): () => Promise<void> {
  /** What was edited when the user left the page. */
  const left = useRef<Editing>(undefined);
  useEffect(() => {
    left.current = undefined;
    return () => {
      left.current = readEditing();
    };
  }, []);

  return async () => {
    if (EditViewPageStore.isSaving()) return;
    EditViewPageActions.setSaving(true);
    const target = EditViewPageStore.getEditViewTarget()?.name;
    const isKept = () => target !== undefined && ViewStore.getClientView(target) !== undefined;
    const wasKept = isKept();
    let content: PanelGroupContent;
    let before: ClientView;
    let read: ClientView | undefined;
    do {
      content = PanelStore.getContent(editView);
      before = toClientView('', content); // at once, since digital-PTZ views change in place
      read = await readView(content);
    } while (!left.current && isEditing() && !isShown(before)); // the user has gone on composing
    EditViewPageActions.setSaving(false);
    if (wasKept && !isKept()) return; // the user has deleted it
    // The digital-PTZ views end with the page, maybe before they could tell where they look. Where they looked last is known.
    const view = read ?? (left.current && toClientView('', content));
    if (!view) return ApplicationActions.setSnackbar({ message: KZ._('The view could not be saved.') });

    const { name, savedName } = left.current ?? readEditing(); // the user may have typed on
    if (!name) return;
    const keep = () => {
      const named = { ...view, name };
      ViewActions.updateClientView(named);
      if (!left.current) showSavedViewOnLive(named);
    };
    if (name !== savedName && ViewStore.getClientView(name)) askForConsent(keep);
    else keep();
  };
}

/** On a slow road, panels change all the time, though not in what a view holds of them. */
const isShown = (view: ClientView): boolean =>
  isEqual(view, toClientView('', PanelStore.getContent(editView)));

async function readView(content: PanelGroupContent): Promise<ClientView | undefined> {
  try {
    return await getClientViewForPanelGroup('', content);
  } catch (reason) {
    logger.error(`Client view from panel group failed: ${reason}`);
    return undefined;
  }
}

const askForConsent = (onOK: () => void) =>
  ApplicationActions.showMessageDialog({
    message: KZ._('There is another view with this name. Do you wish to overwrite the existing view?'),
    type: MessageDialogTypes.YES_NO,
    onOK,
  });
