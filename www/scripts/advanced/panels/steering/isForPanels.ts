import { mode } from '../../core/types';
import { topModal } from '../../kit/modal/topModal';
import { state } from '../../state/state';

/** What has a use of its own for the keys that steer. */
const KEYED = 'input:not([type="checkbox"]), select, textarea, [contenteditable], [role="menu"]';

/** Whether a key may act on what the panels show: nobody else has a use for it, and the user can see them. */
export const isForPanels = ({ target, defaultPrevented }: KeyboardEvent): boolean =>
  !defaultPrevented &&
  state.modes.main !== mode.configuration &&
  !topModal() &&
  !(target instanceof Element && target.closest(KEYED));
