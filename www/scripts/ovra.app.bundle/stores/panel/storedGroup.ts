import { getViewLayout } from '../../libs/video/PanelGroupUtils';
import { readClientView, readItems, readReference } from '../../types/ClientView';
import { documentIn, integersIn, type StoredDocument } from '../../types/StoredDocument';
import type { HiddenPanel } from './hiddenPanels';
import type { PanelGroup } from './PanelGroup';
import { getStoredView } from './storedView';
import { withoutSpeaker, withWaitingView } from './waitingView';

/** What comes back of a group, be it in the next run. */
export const toStoredGroup = (group: PanelGroup): StoredDocument => {
  const { sound, hidden, picked, passing } = group;
  return {
    current: getStoredView(group),
    askedSound: sound?.asked,
    ...(hidden && { hidden: toStoredPanels(hidden) }),
    ...(picked?.length && { picked }),
    ...(passing && { passing }),
  };
};

export const toStoredPanels = (panels: readonly HiddenPanel[]) => panels.map(({ view, ...item }) => item);

/** The group as it was stored; nothing where that is damaged. The layout is there at once, so that whatever comes back finds its panel. */
export function withStoredGroup(group: PanelGroup, document: StoredDocument): PanelGroup | undefined {
  const view = readClientView(documentIn(document, 'current'));
  if (!view) return undefined;
  const layout = getViewLayout({ name: view.name, layout: view.size });
  const asked = readReference(documentIn(document, 'askedSound'));
  return {
    ...withWaitingView(group, withoutSpeaker(view), layout),
    sound: { asked, isOverruled: false },
    hidden: document.hidden ? readItems(document, 'hidden') : undefined,
    picked: integersIn(document, 'picked'),
    passing: document.passing === 'page' ? 'page' : undefined,
  };
}
