import { delay } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import { Logger } from '../libs/Logger';
import { getCameraKey, isOwnedBy } from '../types/StoreUtils';
import { watchUse } from './outdatedCalls';

const logger = Logger.getLogger('PTZ');

const { none } = KZWEB2.ptzDirections;

/** Milliseconds from one step of a digital-PTZ view to the next, while a direction is held. */
const DIGITAL_PTZ_MOVE_INTERVAL = 50;

/** On a slow network, more steps than these would pile up and go on after the release. */
const MOST_UNANSWERED_STEPS = 2;

/** Milliseconds after which a stop that was lost is sent again, and for how long that is tried. */
const STOP_INTERVAL = 1000;
const STOP_PATIENCE = 30_000;

/** `answered` tells whether the web service has taken the command. */
type Command = { cameraKey: string; direction: string; answered: Promise<boolean> };

/** The commands that a web service has yet to answer. */
const underWay = new Set<Command>();

/** The mechanical cameras on the move, by their keys. Each goes on until it is stopped. */
const motors = new Map<string, KZWEB2.Camera>();

/** The one digital-PTZ view that takes step after step. */
let stepping: { camera: KZWEB2.Camera; timer: number } | undefined;

const isView = ({ ptzType }: KZWEB2.Camera) => ptzType === KZWEB2.ptzTypes.digital;

/** Moves a camera until the next call for it, whose direction may be `none`. */
export function moveCamera(camera: KZWEB2.Camera, direction: string): void {
  if (isView(camera)) endSteps();
  if (direction === none) {
    stopCamera(camera);
  } else if (!send(camera, direction)) {
    return;
  } else if (isView(camera)) {
    const timer = window.setInterval(() => takeStep(camera, direction), DIGITAL_PTZ_MOVE_INTERVAL);
    stepping = { camera, timer };
  } else {
    motors.set(getCameraKey(camera), camera);
  }
}

/** @param ownerKey that of a recorder or a web service; without one, every camera stops */
export function stopMoves(ownerKey = ''): void {
  const moving = [...motors.values(), ...(stepping ? [stepping.camera] : [])];
  for (const camera of moving) {
    if (!ownerKey || isOwnedBy(getCameraKey(camera), [ownerKey])) moveCamera(camera, none);
  }
}

/**
 * Calls when every command has been answered: at once, unless a camera has just moved.
 *
 * @param ownerKey that of the recorder, or the web service, whose cameras count
 */
export function afterMoves(ownerKey: string, proceed: () => void): void {
  const commands = [...underWay].filter(({ cameraKey }) => isOwnedBy(cameraKey, [ownerKey]));
  if (commands.length === 0) proceed();
  else Promise.all(commands.map(({ answered }) => answered)).then(() => afterMoves(ownerKey, proceed));
}

function stopCamera(camera: KZWEB2.Camera): void {
  const key = getCameraKey(camera);
  motors.delete(key);
  const moves = getMovesUnderWay(camera);
  // What may follow takes the session from the recorder at once: a log-out, or another address.
  const moved = Object.assign(camera.cloneCamera(), { server: camera.server.snapshot() });
  const stop = send(moved, none);
  if (isView(camera)) return;
  void repeatUntilTaken(camera, stop);
  for (const { answered } of moves) {
    // The stop may have overtaken the move, and then the camera would never stop.
    answered.then(() => motors.has(key) || send(moved, none));
  }
}

/** A stop that is lost, as in a dead spot, would leave the camera on the move when nobody looks. */
async function repeatUntilTaken(camera: KZWEB2.Camera, firstStop?: Command): Promise<void> {
  const isStillInUse = watchUse(camera.server);
  const start = Date.now();
  let stop = firstStop;
  while (stop && !(await stop.answered)) {
    await delay(STOP_INTERVAL);
    const isMovedAgain = motors.has(getCameraKey(camera));
    if (isMovedAgain || !isStillInUse() || Date.now() - start > STOP_PATIENCE) return;
    stop = send(camera, none);
  }
}

function takeStep(camera: KZWEB2.Camera, direction: string): void {
  if (getMovesUnderWay(camera).length >= MOST_UNANSWERED_STEPS) return;
  if (!send(camera, direction)) endSteps();
}

function endSteps(): void {
  clearInterval(stepping?.timer);
  stepping = undefined;
}

function getMovesUnderWay(camera: KZWEB2.Camera): Command[] {
  const key = getCameraKey(camera);
  return [...underWay].filter(({ cameraKey, direction }) => cameraKey === key && direction !== none);
}

/** Gives nothing where the command is refused at once. */
function send(camera: KZWEB2.Camera, direction: string): Command | undefined {
  let isSent = false;
  const answered = new Promise<boolean>((resolve) => {
    isSent = tryCommand(camera, () => camera.ptzMove(direction, ({ success }) => resolve(success)));
  });
  if (!isSent) return undefined;
  const command = { cameraKey: getCameraKey(camera), direction, answered };
  underWay.add(command);
  answered.then(() => underWay.delete(command));
  return command;
}

/**
 * Gives false where the client library refuses a command at once: it wants a PTZ camera, and a resource key where the
 * web service does.
 */
export function tryCommand({ name }: KZWEB2.Camera, command: () => void): boolean {
  try {
    command();
    return true;
  } catch (refusal) {
    logger.error('PTZ command', name, refusal);
    return false;
  }
}
