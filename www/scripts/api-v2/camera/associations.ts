import type { Association } from '../events';
import { type AssociationReply, readAssociation } from '../events/readAssociation';
import { urls } from '../head/urls';
import { type Callback, call, confirmed } from '../request/call';
import type { Camera } from '../video';

export function getAssociations(camera: Camera, callback: Callback<[Association | null]>): void {
  const { server, sourceCamera } = camera;
  // They belong to the primary stream, of which a digital-PTZ view knows only through its source camera.
  const data = { s: server.sessionId, camera: sourceCamera.parentId };
  const read = ({ association }: { association?: AssociationReply | null }): [Association | null] => [
    association ? readAssociation(association, server, camera) : null,
  ];
  call(server.service, { path: urls.associationsCamera, data }, callback, confirmed(read));
}
