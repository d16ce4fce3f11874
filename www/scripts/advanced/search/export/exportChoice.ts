import type { Server } from '../../../api-v2/Server';
import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import type { Camera } from '../../../api-v2/video/Camera';

export type ExportSpan = { start: Date; end: Date };

/** What an export would take. Only the export controller changes it. The times are those of the search's clock. */
export const exportChoice = {
  /** All inputs of the search, whatever their selection. A digital-PTZ view is the camera that it was made from. */
  inputs: [] as readonly (Camera | AudioDevice)[],
  /** How many cameras of the search are selected. */
  selectedCameras: 0,
  /** That of the search. */
  span: undefined as ExportSpan | undefined,
  marks: { start: null as Date | null, end: null as Date | null },
};

/** From one mark to the other or, unless both are set, the whole search. */
export function getExportSpan(): ExportSpan | undefined {
  const { start, end } = exportChoice.marks;
  return start && end ? { start, end } : exportChoice.span;
}

/** The system that is searched. */
export const getExportServer = (): Server | undefined => exportChoice.inputs[0]?.server;
