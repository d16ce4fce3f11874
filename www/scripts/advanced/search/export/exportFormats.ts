import { videoExportFormatTypes } from '../../../api-v2/head/mediaTypes';
import { _, N_ } from '../../core/texts';

const { ps, avi, eplayer, psZip, mp4, psx, mov } = videoExportFormatTypes;

const labels: ReadonlyMap<string, string> = new Map([
  [psZip, N_('PS File')],
  [avi, N_('AVI File')],
  [eplayer, N_('EXE File')],
  [mp4, N_('MP4 File')],
  [psx, N_('PSX File')],
  [mov, N_('MOV File')],
]);

/** Files of these formats hold one camera each. */
const ofOneCamera: readonly string[] = [avi, mp4, mov];

export type OfferedFormat = { value: string; label: string; isVisible: boolean };

/** What the user can choose from, in the order of the web service. The raw form is for recorders alone. */
export const offerFormats = (formats: readonly string[], selectedCameras: number): OfferedFormat[] =>
  formats
    .filter((value) => value !== ps)
    .map((value) => ({
      value,
      label: _(labels.get(value) ?? 'Unknown Type'),
      isVisible: selectedCameras === 1 || !ofOneCamera.includes(value),
    }));

/** Nothing where no format is visible. */
export function chooseFormat(
  offered: readonly OfferedFormat[],
  wanted: string = eplayer,
): string | undefined {
  const visible = offered.filter(({ isVisible }) => isVisible);
  return (visible.find(({ value }) => value === wanted) ?? visible[0])?.value;
}
