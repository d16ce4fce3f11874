import { _ } from '../../core/texts';
import { mode, searchMode } from '../../core/types';
import { state } from '../../state/state';

/** What a panel says when it is empty. */
export const emptyText = (): string =>
  state.modes.main === mode.search && state.modes.search === searchMode.timeline
    ? _('No Camera')
    : _('drag camera here');
