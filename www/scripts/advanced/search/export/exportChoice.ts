import type { Server } from '../../../api-v2/Server';
import { keyOf } from '../../items/keyOf';
import { getSearched, selectedOf } from '../../state/searched';
import { type Input, sourceOf } from '../sourceOf';

export type ExportSpan = { start: Date; end: Date };

/** Which time an export would take, by the search's clock. Only the export controller changes it. */
export const exportChoice = {
  /** That of the search. */
  span: undefined as ExportSpan | undefined,
  marks: { start: null as Date | null, end: null as Date | null },
};

/** From one mark to the other or, unless both are set, the whole search. */
export function getExportSpan(): ExportSpan | undefined {
  const { start, end } = exportChoice.marks;
  return start && end ? { start, end } : exportChoice.span;
}

/** All that is searched, whether or not it is selected. */
export function getExportInputs(): Input[] {
  const { cameras, audio } = getSearched();
  return listSources([...cameras.items, ...audio.items]);
}

export const countSelectedCameras = (): number => listSources(selectedOf(getSearched().cameras)).length;

/** A digital-PTZ view is the camera that it was made from. Two views may come from one camera. */
const listSources = (inputs: readonly Input[]): Input[] => [
  ...new Map(inputs.map(sourceOf).map((source) => [keyOf(source), source])).values(),
];

/** The system that is searched. */
export const getExportServer = (): Server | undefined => getExportInputs()[0]?.server;
