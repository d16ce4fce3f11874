import { _ } from '../core/texts';
import { getLoadedSystems } from '../state/queries';
import { type SharedList, state } from '../state/state';

type Answers = {
  /** Whether the web service has listed them at all. */
  isListed: boolean;
  isEmpty: boolean;
  /** The sentences for a list that couldn't be loaded, and for one without items. */
  failed: string;
  none: string;
};

/** Says why a section shows nothing, or only what was listed before. */
export function explainList(
  list: SharedList,
  { isListed, isEmpty, failed, none }: Answers,
): string | undefined {
  if (state.failedLists.has(list)) return failed;
  if (!isEmpty) return undefined;
  const isComing = !isListed && (state.WSConnecting || getLoadedSystems().length > 0);
  return isComing ? _('Loading…') : none;
}
