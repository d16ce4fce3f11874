/*
 * Asks the web service for the associations of a camera and hands the callback one Association, or
 * null where the reply has none.
 */
import type { Association } from '../events';
import { associationMembers, readAssociation } from '../events/readAssociation';
import { urls } from '../head/urls';
import { ask, type Callback, confirmed } from '../request/call';
import { needed, recordOf, type Sent } from '../request/reading';
import type { Camera } from '../video';

const associationRecord = recordOf(associationMembers);

export function getAssociations(camera: Camera, callback: Callback<[Association | null]>): void {
  const { server, sourceCamera } = camera;
  // They belong to the primary stream, of which a digital-PTZ view knows only through its source camera.
  const data = { s: server.sessionId, camera: sourceCamera.parentId };
  // The camera passed on is the one that was asked, so that a child stream or a view finds itself
  // in the result, although the request named the primary stream.
  const read = ({ association }: Sent): [Association | null] => [
    association
      ? readAssociation(needed(associationRecord)(association, 'association'), server, camera)
      : null,
  ];
  ask(server.service, { path: urls.associationsCamera, data }, callback, confirmed(read));
}
