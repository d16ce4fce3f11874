import { publish, subscribe } from '../../core/bus';
import { may } from '../../state/rights';
import { state } from '../../state/state';

/** Has a button export all that has been searched. With a mark set, the user wants a part of it. */
export function followQuickExport(button: HTMLButtonElement): void {
  const marks = { start: false, end: false };
  const offer = () => {
    const isAllowed = state.searched !== undefined && may('export', state.searched.server);
    button.disabled = !isAllowed || marks.start || marks.end;
  };
  button.addEventListener('click', () => publish('showVideoExportDialog'));
  subscribe('searchInputsSet', offer);
  subscribe('videoExportStartTimeSet', (time) => {
    marks.start = time !== null;
    offer();
  });
  subscribe('videoExportEndTimeSet', (time) => {
    marks.end = time !== null;
    offer();
  });
}
