import { publish, subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { may } from '../../state/rights';
import { state } from '../../state/state';
import { enable } from '../enable';
import type { Range } from '../run/ranges';

/**
 * Has a button export all that has been searched, and so no other times than the user reads beside it. With a mark set, they want a
 * part of it.
 *
 * @param isShown tells whether the fields of the next search show a span
 * @returns to be called when these fields have changed
 */
export function followQuickExport(button: HTMLElement, isShown: (span: Range) => boolean): () => void {
  const findObstacle = () => {
    const { searched, exportMarks } = state;
    if (searched && !may('export', searched.server)) return _('You do not have permission to export video.');
    if (!searched || !isShown(searched)) return _('First search these times.');
    return exportMarks.start || exportMarks.end ? _('First clear the export markers.') : undefined;
  };
  const offer = () => enable(button, _('Quick Export'), findObstacle());
  button.addEventListener('click', () => publish('showVideoExportDialog'));
  for (const name of ['searchInputsSet', 'videoExportStartTimeSet', 'videoExportEndTimeSet'] as const)
    subscribe(name, offer);
  offer();
  return offer;
}
