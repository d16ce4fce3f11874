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

/** Milliseconds after which a stop that was lost is sent once more: soon, and then again and again for five minutes. */
export const STOP_REPEATS: readonly number[] = [1000, 4000, ...Array<number>(30).fill(10_000)];

type Command = {
  cameraKey: string;
  /** Whether it sets the camera in motion until it is stopped. */
  isMove: boolean;
  /** Whether the web service has taken it. */
  answered: Promise<boolean>;
};

/** The commands that a web service has yet to answer. */
const underWay = new Set<Command>();

/** The mechanical cameras on the move, by their keys. Each goes on until it is stopped. */
const motors = new Map<string, KZWEB2.Camera>();

/** How often each mechanical camera has been told something, by its key. A lost stop gives way to whatever follows it. */
const orders = new Map<string, number>();

/** The cameras that have been stopped before their release, which then has nothing left to stop; by their keys. */
const halted = new Set<string>();

/** The one digital-PTZ view that takes step after step. */
let stepping: { camera: KZWEB2.Camera; timer: number } | undefined;

const isView = ({ ptzType }: KZWEB2.Camera) => ptzType === KZWEB2.ptzTypes.digital;

/** Moves a camera until the next call for it, whose direction may be `none`. */
export function moveCamera(camera: KZWEB2.Camera, direction: string): void {
  const key = getCameraKey(camera);
  if (direction === none && halted.has(key)) return;
  halted.delete(key);
  if (isView(camera)) endSteps();
  else countOrder(key);
  if (direction === none) {
    stopCamera(camera);
  } else if (!send(camera, direction)) {
    return;
  } else if (isView(camera)) {
    const timer = window.setInterval(() => takeStep(camera, direction), DIGITAL_PTZ_MOVE_INTERVAL);
    stepping = { camera, timer };
  } else {
    motors.set(key, camera);
  }
}

/** Sends a camera to one of its stored positions. */
export function goToPreset(camera: KZWEB2.Camera, preset: KZWEB2.PtzPreset): void {
  if (!isView(camera)) countOrder(getCameraKey(camera));
  track(camera, false, (onAnswer) => camera.recallPtzPreset(preset.id, onAnswer));
}

/**
 * Stops cameras although they are still being steered.
 *
 * @param ownerKey that of a recorder or a web service; without one, every camera stops
 */
export function stopMoves(ownerKey = ''): void {
  const moving = [...motors.values(), ...(stepping ? [stepping.camera] : [])];
  for (const camera of moving) {
    const key = getCameraKey(camera);
    if (ownerKey && !isOwnedBy(key, [ownerKey])) continue;
    moveCamera(camera, none);
    halted.add(key);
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
  const order = getOrder(key);
  // What may follow takes the session from the recorder at once: a log-out, or another address.
  const moved = Object.assign(camera.cloneCamera(), { server: camera.server.snapshot() });
  const stop = send(moved, none);
  if (isView(camera)) return;
  void repeatUntilTaken(camera, stop);
  for (const { answered } of moves) {
    // The stop may have overtaken the move, and then the camera would never stop.
    answered.then(() => getOrder(key) === order && send(moved, none));
  }
}

/** A stop that is lost, as in a dead spot, would leave the camera on the move when nobody looks. */
async function repeatUntilTaken(camera: KZWEB2.Camera, firstStop?: Command): Promise<void> {
  const isStillInUse = watchUse(camera.server);
  const key = getCameraKey(camera);
  const order = getOrder(key);
  let stop = firstStop;
  for (const wait of STOP_REPEATS) {
    if (!stop || (await stop.answered)) return;
    await delay(wait);
    await untilOnline();
    if (getOrder(key) !== order || !isStillInUse()) return;
    stop = send(camera, none);
  }
}

/** No repeat is wasted while the device knows that it has no network. */
const untilOnline = () =>
  new Promise<unknown>((resolve) => {
    if (navigator.onLine) resolve(undefined);
    else window.addEventListener('online', resolve, { once: true });
  });

const getOrder = (cameraKey: string) => orders.get(cameraKey) ?? 0;
const countOrder = (cameraKey: string) => void orders.set(cameraKey, getOrder(cameraKey) + 1);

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
  return [...underWay].filter(({ cameraKey, isMove }) => cameraKey === key && isMove);
}

/** Gives nothing where the command is refused at once. */
const send = (camera: KZWEB2.Camera, direction: string): Command | undefined =>
  track(camera, direction !== none, (onAnswer) => camera.ptzMove(direction, onAnswer));

function track(
  camera: KZWEB2.Camera,
  isMove: boolean,
  give: (onAnswer: KZWEB2.Callback) => void,
): Command | undefined {
  let isSent = false;
  const answered = new Promise<boolean>((resolve) => {
    isSent = tryCommand(camera, () => give(({ success }) => resolve(success)));
  });
  if (!isSent) return undefined;
  const command = { cameraKey: getCameraKey(camera), isMove, answered };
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
