import { Camera } from '../../../api-v2/video/Camera';
import type { ExportChoice } from '../../core/records';
import { state } from '../../state/state';
import { listSelected } from '../selected';

/** The marks on the search that is in effect. Only the export controller changes them. */
export const exportMarks = { start: null as Date | null, end: null as Date | null };

/** All that is searched: from one mark to the other or, unless both are set, from its start to its end. */
export function readExportChoice(): ExportChoice | undefined {
  const { searched } = state;
  if (!searched) return undefined;
  const { server, cameras, audioInputs, clock } = searched;
  const isMarked = exportMarks.start !== null && exportMarks.end !== null;
  return {
    server,
    inputs: [...cameras, ...audioInputs],
    selectedCameras: listSelected().filter((input) => input instanceof Camera).length,
    start: (isMarked && exportMarks.start) || searched.start,
    end: (isMarked && exportMarks.end) || searched.end,
    clock,
  };
}
