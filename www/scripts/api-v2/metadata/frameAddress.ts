/*
 * Builds the address of one recorded picture from a metadata session, a camera and a time, with
 * the size fields that suit that camera.
 */
import { jpegFields, type PictureSize } from '../camera/formats';
import { ptzTypes } from '../head/mediaTypes';
import { urls } from '../head/urls';
import { type Fields, withFieldsAndTime } from '../request/mediaAddress';
import { Date2IETF } from '../util/dates';
import type { Camera, Metadata } from '../video';

export function getMetadataFrameAddress(
  { server, sessionId }: Metadata,
  camera: Camera,
  time: Date,
  size: PictureSize,
): string {
  // An empty text means no address: without a recorder, a session or a camera that gives frames
  // there is nothing to ask for.
  if (!server || !sessionId || !camera.supportsGetFrame()) return '';
  return withFieldsAndTime(server.service.url() + urls.metadata, {
    s: sessionId,
    action: 'frame',
    time: Date2IETF(time),
    ...cameraFields(camera),
    ...jpegFields(camera, size),
  });
}

/** A digital-PTZ view is known only in the session that has made it. */
const cameraFields = ({ id, ptzType, sourceCamera, server }: Camera): Fields =>
  ptzType === ptzTypes.digital
    ? { camera: sourceCamera.id, session: server.sessionId, digitalptz: id }
    : { camera: id };
