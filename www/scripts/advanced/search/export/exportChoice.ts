import { Camera } from '../../../api-v2/video/Camera';
import type { ExportChoice } from '../../core/records';
import { state } from '../../state/state';
import { isThere } from '../isThere';
import { listSelected } from '../selected';

/** The marks on the search that is in effect. Only the export controller changes them. */
export const exportMarks = { start: null as Date | null, end: null as Date | null };

/** All that is searched and still exists: from one mark to the other or, unless both are set, from its start to its end. */
export function readExportChoice(): ExportChoice | undefined {
  const { searched } = state;
  if (!searched) return undefined;
  const { server, cameras, audioInputs, clock } = searched;
  const inputs = [...cameras, ...audioInputs].filter(isThere);
  if (inputs.length === 0) return undefined;
  const isMarked = exportMarks.start !== null && exportMarks.end !== null;
  return {
    server,
    inputs,
    selectedCameras: listSelected().filter((input) => input instanceof Camera && isThere(input)).length,
    start: (isMarked && exportMarks.start) || searched.start,
    end: (isMarked && exportMarks.end) || searched.end,
    clock,
  };
}
