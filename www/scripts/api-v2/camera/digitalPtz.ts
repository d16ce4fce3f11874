/*
 * Creates digital-PTZ views on a camera, reads and sets the rectangle they show, and deletes them
 * again. A view is a clone of its camera with an id of its own, and its sourceCamera leads back to
 * the camera; the checks tell a view from a camera by that. Changes to an existing view are built
 * in one place and go as POST with the resource key, while reading a rectangle sends just the
 * session and the view's id. Setting a rectangle can take two requests, because the reply to a
 * form post holds no rectangle to hand on.
 */
import { cameraFormats, ptzTypes } from '../head/mediaTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { ask, type Callback, call, confirmed, type ServiceRequest } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type { Parameters } from '../request/Request';
import { idOf, needed, numberOf, recordOf, type Sent } from '../request/reading';
import { keyField } from '../service/resourceKey';
import { createCacheBreak } from '../util/cacheBreak';
import type { Camera, View } from '../video';
import { DigitalPtzRectangle } from '../video/DigitalPtzRectangle';

/** Percent: a new view moves neither slowly nor fast. */
const FIRST_SPEED = 50;

export type RectangleCallback = Callback<[camera: Camera, rectangle: DigitalPtzRectangle]>;

/** What a view is made over, and the panel of a stored view whose settings it starts with. */
type Origin = { searchId?: ItemId; view?: View; slotIndex?: number };

/**
 * Throws at once if the camera has no digital PTZ or not this type, before anything is sent. Later
 * failures reach the callback as a status.
 */
export function createDigitalPtzCamera(
  camera: Camera,
  callback: RectangleCallback,
  type: string,
  origin: Origin,
): void {
  requireDigitalPtz(camera);
  if (!camera.digitalPtzTypes.includes(type)) {
    throw new Error('Camera does not support this type of digital PTZ.');
  }
  // As a string, an id of 0 still counts as given. A missing or empty id leaves the view in the
  // camera's own session.
  const searchId = `${origin.searchId ?? ''}`;
  const server = searchId ? camera.server.withSession(searchId) : camera.server;
  const data = {
    s: server.sessionId,
    camera: camera.id,
    type,
    cacheBreak: createCacheBreak(),
    ...slotFields(origin),
  };
  // Used both for the view handed to the callback and for one that is to be deleted unseen.
  // Assigning to a clone leaves the camera itself untouched, and the sourceCamera set here is what
  // lets the result pass checkIsView.
  const createView = (id: ItemId) =>
    Object.assign(camera.cloneCamera(), {
      server,
      id,
      ptz: true,
      ptzType: ptzTypes.digital,
      digitalPtzType: type,
      sourceCamera: camera,
      formats: [cameraFormats.transcodedJpeg],
    });
  const read = confirmed((reply): [Camera, DigitalPtzRectangle] => {
    const created = createView(needed(idOf)(reply.ptzId, 'ptzId')); // without it nobody could steer or delete the view
    setFirstSpeed(created);
    return [created, readRectangle(reply)];
  });
  const reach = server.keepInReach();
  // Rebuilds the view from its id alone, since the one made in read is not at hand here, and gives
  // it the server that reach returns. A reply without a usable ptzId leaves nothing to delete.
  const close = ({ ptzId }: Sent) => {
    const id = idOf(ptzId);
    if (id !== undefined) deleteDigitalPtzCamera(Object.assign(createView(id), { server: reach() }));
  };
  const options = { refusalText: GENERAL_ERROR, close };
  call(server.service, { path: urls.digitalPtz, data, rank: 'urgent' }, callback, read, options);
}

function slotFields({ view, slotIndex }: Origin): Parameters {
  // The type is checked rather than the truth of the index, because 0 is a slot too: a view with
  // id 7 and slot 0 gives viewid 7 and slot 0. An index without a view means nothing and is
  // dropped.
  if (!view || typeof slotIndex !== 'number') return {};
  return { ...viewField(view), slot: slotIndex };
}

/** Views of older web services have no id. */
export const viewField = ({ id, name }: View): Parameters => (id ? { viewid: id } : { view: name });

/**
 * Runs while the reply is being read. An error that got out of here would skip readRectangle, and
 * the new view would never be handed over.
 */
function setFirstSpeed(created: Camera): void {
  try {
    created.setPtzSpeed(FIRST_SPEED);
  } catch {
    // The resource key is missing. The view exists all the same, and the caller has to hear of it.
  }
}

export function getDigitalPtzRectangle(camera: Camera, callback: RectangleCallback): void {
  if (!checkIsView(camera, callback)) return;
  const { server, id } = camera;
  const request = { path: urls.digitalPtz, data: { s: server.sessionId, ptz: id } };
  const read = (reply: Sent): [Camera, DigitalPtzRectangle] => [camera, readRectangle(reply)];
  ask(server.service, request, callback, confirmed(read), { refusalText: GENERAL_ERROR });
}

/**
 * The callback hears the rectangle the web service reports, which need not be the one asked for.
 * Without a callback the change is still sent and still noted on the view.
 */
export function setDigitalPtzRectangle(
  camera: Camera,
  callback: RectangleCallback | undefined,
  rectangle: DigitalPtzRectangle,
): void {
  if (!checkIsView(camera, callback)) return;
  const { x, y, width, height } = rectangle;
  // The request calls the sides w and h, whereas the reply is read with width and height.
  const request = changeOf(camera, { x, y, w: width, h: height });
  // The view learns of the change before the request leaves. The note is closed in report, ahead
  // of the callback, with the reported rectangle or with undefined after a failure.
  const note = camera.digitalPtzView?.steer({ rectangle });
  const report: RectangleCallback = (status, ...shown) => {
    note?.(shown[1]);
    callback?.(status, ...shown);
  };
  // Null stands for a form post, whose reply has no rectangle in it.
  const read = (reply: Sent): [DigitalPtzRectangle | null] => [reply.xssPost ? null : readRectangle(reply)];
  // A rectangle in the reply ends the matter. Success without one leads to a second request that
  // reads it, and report then runs when that one is answered. A failure passes on the status
  // alone.
  const onSet: Callback<[DigitalPtzRectangle | null]> = (status, applied) => {
    if (applied) report(status, camera, applied);
    else if (status.success) getDigitalPtzRectangle(camera, report);
    else report(status);
  };
  const options = { allowsFormPost: true, refusalText: GENERAL_ERROR };
  call(camera.server.service, request, onSet, confirmed(read), options);
}

export function deleteDigitalPtzCamera(camera: Camera, callback?: Callback<[Camera]>): void {
  if (!checkIsView(camera, callback)) return;
  // Whoever leaves the page has no more use for its views, and not every recorder ends a session then.
  const request = { ...changeOf(camera, { action: 'delete' }), outlivesPage: true };
  // The callback gets the source camera, as the view is gone by then.
  const read = (): [Camera] => [camera.sourceCamera];
  call(camera.server.service, request, callback, confirmed(read), { allowsFormPost: true });
}

function requireDigitalPtz({ digitalPtzTypes }: Camera): void {
  if (digitalPtzTypes.length === 0) throw new Error('Camera does not support digital PTZ.');
}

/** Whether a camera is a digital-PTZ view. If it isn't, the callback has been told so. */
function checkIsView(camera: Camera, callback?: Callback): boolean {
  requireDigitalPtz(camera);
  // A camera that is no view counts as its own source, so comparing the two is enough.
  if (camera.sourceCamera !== camera) return true;
  callback?.(new ResponseStatus(false, 'This camera is not a digital PTZ camera.'));
  return false;
}

/**
 * The key is read when the request is built, so each change carries the one valid at that moment.
 * The view goes as ptz, not as camera.
 */
const changeOf = ({ server, id }: Camera, change: Parameters): ServiceRequest => ({
  path: urls.digitalPtz,
  method: 'POST',
  data: {
    s: server.sessionId,
    ptz: id,
    ...change,
    ...keyField(server.service, server.requiresResourceKey()),
  },
});

const rectangleRecord = recordOf({ x: numberOf, y: numberOf, width: numberOf, height: numberOf });

function readRectangle(reply: Sent): DigitalPtzRectangle {
  const { x, y, width, height } = needed(rectangleRecord)(reply);
  return new DigitalPtzRectangle(x, y, width, height);
}
