import * as KZWEB2 from '../../../api-v2';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { getRecorderIdentity } from '../../types/StoreUtils';
import { findSource, isCameraSource } from './eventLinks';

/** Tells of a camera whether it has raised an event, whichever web service lists it, and whichever of its streams is meant. */
export type IsRaiser = (camera: Camera) => boolean;

/** Gives the way to tell that; nothing where no camera has raised the event, or none that is listed. */
export function findRaiser({ eventLink, sourceId }: KZWEB2.EventMonitorLinkEvent): IsRaiser | undefined {
  const source = eventLink?.source;
  const raiser = source && isCameraSource(source) ? findSource(source, sourceId) : undefined;
  if (!(raiser instanceof KZWEB2.Camera)) return undefined;
  return (camera) => {
    const listed = recorderCameraOf(camera)?.sourceCamera;
    return (
      listed !== undefined &&
      `${listed.parentId}` === `${raiser.parentId}` &&
      getRecorderIdentity(listed.server) === getRecorderIdentity(raiser.server)
    );
  };
}
