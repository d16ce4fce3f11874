import * as KZWEB2 from '../../../api-v2';
import { recorderCameraOf } from '../../types/Camera';
import type { ClientView } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { type PanelGroupContent, toClientView } from './PanelGroupUtils';

/**
 * What a panel group shows, in the form in which it is stored, with the positions that the recorders report now. It is
 * rejected when one of them doesn't tell.
 */
export async function getClientViewForPanelGroup(
  name: string,
  content: PanelGroupContent,
): Promise<ClientView> {
  const cameras = await Promise.all((content.cameras ?? []).map(withReportedRectangle));
  return toClientView(name, { ...content, cameras });
}

async function withReportedRectangle(shown: LiveCamera): Promise<LiveCamera> {
  const source = recorderCameraOf(shown.camera);
  if (!source || !isDigitalPtzView(source) || source.digitalPtzType === KZWEB2.digitalPtzTypes.dewarp)
    return shown;
  const rectangle = await readRectangle(source);
  return { ...shown, digitalPtzView: new KZWEB2.DigitalPtzView(source.digitalPtzType ?? '', { rectangle }) };
}

const isDigitalPtzView = ({ ptzType }: KZWEB2.Camera) => ptzType === KZWEB2.ptzTypes.digital;

/** What part of its camera's picture a digital-PTZ view shows, in the pixels of that picture. */
const readRectangle = (view: KZWEB2.Camera): Promise<KZWEB2.DigitalPtzRectangle> =>
  new Promise((resolve, reject) => {
    view.getDigitalPtzRectangle(({ success, errorText }, _view, rectangle) =>
      success && rectangle ? resolve(rectangle) : reject(new Error(errorText)),
    );
  });
