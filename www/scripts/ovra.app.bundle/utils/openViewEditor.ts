import { isEqual } from 'es-toolkit';
import ApplicationActions from '../actions/ApplicationActions';
import EditViewPageActions from '../actions/EditViewPageActions';
import PanelActions from '../actions/PanelActions';
import { appFlux } from '../libs/appFlux';
import { PageTypes } from '../libs/PageTypes';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { getClientViewLayout, toClientView } from '../libs/video/PanelGroupUtils';
import ApplicationStore from '../stores/ApplicationStore';
import EditViewPageStore from '../stores/EditViewPageStore';
import PanelStore from '../stores/PanelStore';
import ViewStore from '../stores/ViewStore';
import type { ClientView } from '../types/ClientView';
import { tellUnsaved } from './tellUnsaved';

const { editView } = PanelGroupTypes;

/**
 * Opens the editor on a view of this device.
 *
 * @param target as it is kept; a new one has no name
 * @param draft what the user has made of it so far
 */
export function openViewEditor(target: ClientView, draft = target): void {
  const replaced = findUnsaved();
  EditViewPageActions.beginEditing(target);
  EditViewPageActions.setEditViewName(draft.name);
  PanelActions.editClientView(draft);
  ApplicationActions.changePage(PageTypes.editView);
  replaced?.();
}

/** Whether the editor is open, be it that another page lies over it. */
const isOpen = () => ApplicationStore.getState().pageHistory.includes(PageTypes.editView);

/** Gives what tells the user that the view in the editor isn't saved, unless it is, or nothing was changed. */
function findUnsaved(): (() => void) | undefined {
  const target = EditViewPageStore.getEditViewTarget();
  if (!isOpen() || !target || EditViewPageStore.isSaving()) return undefined;
  if (target.name && !ViewStore.getClientView(target.name)) return undefined; // the user has deleted it
  const draft = toClientView(EditViewPageStore.getEditViewName(), PanelStore.getContent(editView));
  const kept = ViewStore.getClientView(draft.name) ?? target;
  if (isEqual(describe(draft), describe(kept))) return undefined;
  return () => tellUnsaved(KZ._('Edit View'), () => openViewEditor(target, draft));
}

/** What can be changed in the editor. Digital-PTZ views move by themselves until they are there. */
const describe = (view: ClientView) => ({
  name: view.name,
  size: getClientViewLayout(view).length,
  items: new Set(view.items.map(({ index, serverKey, item }) => `${index} ${serverKey}${item}`)),
  audio: view.audio,
});

// These last as long as the page, as the stores do. The panels of the editor are empty once it was left.
let tellLoss: (() => void) | undefined;
for (const leaving of [ApplicationActions.changePage, ApplicationActions.resetBackButtonQueue]) {
  appFlux.listenBefore(leaving, () => {
    tellLoss = findUnsaved();
  });
  appFlux.listenTo(leaving, () => {
    if (!isOpen()) tellLoss?.();
  });
}
