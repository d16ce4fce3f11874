import { Camera } from '../../../api-v2/video/Camera';
import type { ExportChoice } from '../../core/records';
import { state } from '../../state/state';
import { isThere } from '../isThere';
import { listSelected } from '../selected';
import { stretchesOf } from '../stretches';

const SECOND = 1000;

/** All that is searched and still exists: from one mark to the other or, unless both are set, from its start to its end. */
export function readExportChoice(): ExportChoice | undefined {
  const { searched, exportMarks } = state;
  if (!searched) return undefined;
  const { server, cameras, audioInputs, clock } = searched;
  const inputs = [...cameras, ...audioInputs].filter(isThere);
  if (inputs.length === 0) return undefined;
  const { start, end } = exportMarks;
  // Whoever marks while a search comes to rest may pass the other mark.
  const marked = start && end && (start < end ? { start, end } : { start: end, end: start });
  // The web service is asked in whole seconds. The picture at the last mark belongs to the file, also that of a whole one.
  const seconds = marked ? Math.floor(+marked.end / SECOND) + 1 : Math.ceil(+searched.end / SECOND);
  const span = { start: (marked ?? searched).start, end: new Date(seconds * SECOND) };
  const stretches = stretchesOf(searched.metadata);
  return {
    ...span,
    server,
    inputs,
    unrecorded: inputs.filter((input) => stretches.isGap(input, span)),
    selectedCameras: listSelected().filter((input) => input instanceof Camera && isThere(input)).length,
    clock,
  };
}
