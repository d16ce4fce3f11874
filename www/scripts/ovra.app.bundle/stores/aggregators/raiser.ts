import type * as KZWEB2 from '../../../api-v2';
import type { ItemId } from '../../../api-v2/ItemId';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { getRecorderIdentity } from '../../types/StoreUtils';
import CameraStore from '../CameraStore';
import { getLinkSideServer } from '../eventMonitoring/linkSides';
import { isCameraSource } from './eventLinks';

/** The camera that has raised an event, which its recorder may have yet to list; nothing where it was something else. */
export type Raiser = { recorder: string; id: ItemId } | undefined;

export function findRaiser({ eventLink, sourceId: id }: KZWEB2.EventMonitorLinkEvent): Raiser {
  const source = eventLink?.source;
  const server = source && isCameraSource(source) ? getLinkSideServer(source) : undefined;
  return server && { recorder: getRecorderIdentity(server), id };
}

/** Whether a camera is that one, whichever web service lists it, and whichever of its streams is meant. */
export function isRaiser(camera: Camera, raiser: Raiser): boolean {
  const source = recorderCameraOf(camera)?.sourceCamera;
  if (!source || !raiser || getRecorderIdentity(source.server) !== raiser.recorder) return false;
  const streamIds = CameraStore.getSiblingStreams(source).map(({ id }) => id);
  return [source.parentId, ...streamIds].some((id) => `${id}` === `${raiser.id}`);
}
