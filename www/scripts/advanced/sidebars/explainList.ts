import { subscribe } from '../core/bus';
import { _ } from '../core/texts';
import { getLoadedSystems } from '../state/queries';
import { type SharedList, state } from '../state/state';
import { isAnyExpected } from '../systems/connectSystem';

/** The sentences for a list that couldn't be loaded, and for one without items. */
type Sentences = { failed: string; none: string };

const messages = {
  views: 'serversViewsLoaded',
  maps: 'serverMapsLoaded',
  groups: 'serverGroupsLoaded',
} as const satisfies Record<SharedList, string>;

/** Follows a list, and says why its section shows nothing. */
export function explainList(list: SharedList, { failed, none }: Sentences): () => string {
  let isListed = false;
  subscribe(messages[list], (...[systems]) => {
    isListed = systems.length > 0;
  });
  return () => {
    if (state.failedLists.has(list)) return failed;
    const isComing = !isListed && getLoadedSystems().length > 0;
    return isComing || isAnyExpected() ? _('Loading…') : none;
  };
}
