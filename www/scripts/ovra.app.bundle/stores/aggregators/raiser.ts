import type * as KZWEB2 from '../../../api-v2';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { getRecorderIdentity } from '../../types/StoreUtils';
import CameraStore from '../CameraStore';
import { getLinkSideServer } from '../eventMonitoring/linkSides';
import { isCameraSource } from './eventLinks';

/** Tells of a camera whether it has raised an event, whichever web service lists it, and whichever of its streams is meant. */
export type IsRaiser = (camera: Camera) => boolean;

export function findRaiser({ eventLink, sourceId }: KZWEB2.EventMonitorLinkEvent): IsRaiser {
  const source = eventLink?.source;
  const server = source && isCameraSource(source) ? getLinkSideServer(source) : undefined;
  return (camera) => {
    const listed = recorderCameraOf(camera)?.sourceCamera;
    if (!server || !listed || getRecorderIdentity(listed.server) !== getRecorderIdentity(server))
      return false;
    const streamIds = CameraStore.getSiblingStreams(listed).map(({ id }) => id);
    return [listed.parentId, ...streamIds].some((id) => `${id}` === `${sourceId}`);
  };
}
