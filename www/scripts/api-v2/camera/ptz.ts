/*
 * Steers mechanical cameras, and views through the same commands, and answers what presets a
 * camera has and whether it can move. Questions about a camera without PTZ are refused through the
 * callback, whereas commands throw. A move or recall first finds out the version of the web
 * service, which decides between GET and POST, and then goes out with whatever time is left. The
 * speed skips that step.
 */
import { steadyNow } from '@brinmoor/chain/steadyNow';
import { ptzDirections, ptzTypes } from '../head/mediaTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { COMMAND_PATIENCE } from '../request/ajax';
import { noteRefusal } from '../request/answers';
import { ask, type Callback, confirmed } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type { Parameters } from '../request/Request';
import { flagOf, idOf, needed, readList, recordOf, type Sent, textOf } from '../request/reading';
import { type Command, sendCommand } from '../request/sendCommand';
import type { Service } from '../Service';
import { keyField } from '../service/resourceKey';
import { FIRST_VERSION } from '../service/version';
import type { Camera } from '../video';
import { PtzPreset } from '../video/PtzPreset';

const NO_PTZ = 'Camera does not support PTZ.';

/**
 * The id is required, since a preset can't be recalled without it, while a missing name is
 * tolerated.
 */
const presetRecord = recordOf({ id: needed(idOf), name: textOf });

export function getPtzPresets(camera: Camera, callback: Callback<[Camera, PtzPreset[]]>): void {
  if (!camera.ptz) {
    callback(new ResponseStatus(false, NO_PTZ));
    return;
  }
  const { server } = camera;
  const data = { s: server.sessionId, camera: camera.id };
  // Not wrapped in confirmed, unlike the reading in ptzCanMove: a reply of {} is a success with an
  // empty list.
  const read = (reply: Sent): [Camera, PtzPreset[]] => [
    camera,
    readList(reply, 'Presets', presetRecord).map(({ id, name }) => new PtzPreset(id, name)),
  ];
  ask(server.service, { path: urls.ptz, data }, callback, read, { content: 'Presets' });
}

export function ptzCanMove(camera: Camera, callback: Callback<[boolean]>, direction: string): void {
  if (!camera.ptz) {
    callback(new ResponseStatus(false, NO_PTZ));
  } else if (camera.ptzType === ptzTypes.standard) {
    callback(new ResponseStatus(true), true); // nobody knows where a motor ends
  } else {
    const { server } = camera;
    const data = { s: server.sessionId, ptz: camera.id, dir: direction };
    // A reply that doesn't say whether the view can move counts as a no.
    const read = confirmed(({ canMove }): [boolean] => [flagOf(canMove) ?? false]);
    ask(server.service, { path: urls.digitalPtz, data }, callback, read, { refusalText: GENERAL_ERROR });
  }
}

export function requirePtz({ ptz }: Camera): void {
  if (!ptz) throw new Error(NO_PTZ);
}

/** Sends a camera into a direction, or to a preset. */
export function steer(
  camera: Camera,
  target: { dir: string } | { preset: ItemId },
  callback?: Callback,
): void {
  requirePtz(camera);
  const { service } = camera.server;
  // Built before the version is asked for, so that a missing resource key throws to the caller
  // here and not later inside a callback.
  const data = commandFields(camera, target);
  // The page may go while a camera moves, and nobody else would stop it.
  const outlivesPage = 'dir' in target && target.dir === ptzDirections.none;
  // A preset is named to the view, but a direction isn't, as nobody here knows where it will lead.
  // The note is closed without a rectangle for both.
  const note = camera.digitalPtzView?.steer('preset' in target ? { presetId: target.preset } : undefined);
  const report = (status: ResponseStatus) => {
    note?.();
    callback?.(status);
  };
  // The patience covers the question for the version too. If it were 3000 ms and the version took
  // 1000, the command would have 2000 left; after 3000 or more it is reported as failed and never
  // sent, so that no camera moves long after the click.
  const givenAt = steadyNow();
  service.versionAtOnce((_status, version) => {
    const timeout = givenAt + COMMAND_PATIENCE - steadyNow();
    // The status is ignored on purpose: without a version the comparison fails and the command
    // goes as POST.
    const method = version === FIRST_VERSION ? 'GET' : 'POST';
    if (timeout > 0) send(service, { method, data, outlivesPage, timeout }, report);
    else report(new ResponseStatus(false, GENERAL_ERROR));
  });
}

/**
 * One speed fills the three fields. Neither a method nor a timeout is given, so sendCommand
 * decides on both.
 */
export function sendPtzSpeed(camera: Camera, speed: number, callback: Callback): void {
  // "zpeed" is how the web service spells it.
  const data = commandFields(camera, { zpeed: speed, tspeed: speed, pspeed: speed });
  send(camera.server.service, { data }, callback);
}

const commandFields = ({ server, id }: Camera, command: Parameters): Parameters => ({
  s: server.sessionId,
  camera: id,
  ...command,
  ...keyField(server.service, server.requiresResourceKey()),
});

/**
 * Whatever isn't accepted becomes the same general error. A refusal is marked in addition, so that
 * it can be told from a command that got no proper answer.
 */
function send(service: Service, command: Omit<Command, 'path'>, callback?: Callback): void {
  sendCommand(service, { path: urls.ptz, ...command }, (answer) => {
    const isAccepted = answer === 'accepted';
    const status = new ResponseStatus(isAccepted, isAccepted ? undefined : GENERAL_ERROR);
    callback?.(noteRefusal(status, answer === 'refused'));
  });
}
