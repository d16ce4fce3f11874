import type * as KZWEB2 from '../../../api-v2';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { getRecorderIdentity } from '../../types/StoreUtils';
import CameraStore from '../CameraStore';
import { getLinkSideServer } from '../eventMonitoring/linkSides';
import { isCameraSource } from './eventLinks';

/** Tells of a camera whether it has raised an event, whichever web service lists it, and whichever of its streams is meant. */
export type IsRaiser = (camera: Camera) => boolean;

/** Gives the way to tell that; nothing where no camera has raised the event. */
export function findRaiser({ eventLink, sourceId }: KZWEB2.EventMonitorLinkEvent): IsRaiser | undefined {
  const source = eventLink?.source;
  const server = source && isCameraSource(source) ? getLinkSideServer(source) : undefined;
  if (!server) return undefined;
  return (camera) => {
    const listed = recorderCameraOf(camera)?.sourceCamera;
    if (!listed || getRecorderIdentity(listed.server) !== getRecorderIdentity(server)) return false;
    const streamIds = CameraStore.getSiblingStreams(listed).map(({ id }) => id);
    return [listed.parentId, ...streamIds].some((id) => `${id}` === `${sourceId}`);
  };
}
