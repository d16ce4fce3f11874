import { steadyNow } from '@brinmoor/chain/steadyNow';
import { ptzDirections, ptzTypes } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import { COMMAND_PATIENCE } from '../request/ajax';
import type { Server } from '../Server';
import type { Camera } from '../video';
import { type Command, type CommandsOptions, type IsMeant, PtzCommands } from './PtzCommands';

const { none } = ptzDirections;

/** Milliseconds from one step of a digital-PTZ view to the next, while a direction is held. */
const STEP_INTERVAL = 50;

/** On a slow network, more steps than these would pile up and go on after the release. */
const MOST_UNANSWERED_STEPS = 2;

/** Milliseconds that a motor's next order waits for the answer to the one before. */
const ORDER_PATIENCE = 1000;

/** Milliseconds after which a stop that was lost is sent once more: soon, and then again and again for five minutes. */
export const STOP_REPEATS: readonly number[] = [1000, 4000, ...Array<number>(30).fill(10_000)];

/** What differs from client to client. */
export type CameraMovesOptions = CommandsOptions & {
  /** Gives a way to ask later whether a recorder has stayed in use all the time since now. */
  watchUse: (server: Server) => () => boolean;
};

const isView = ({ ptzType }: Camera) => ptzType === ptzTypes.digital;

/** Steers the cameras of a client, and sees to it that whatever it has set in motion comes to rest. */
export class CameraMoves {
  readonly #options: CameraMovesOptions;
  readonly #commands: PtzCommands;
  /** The mechanical cameras on the move, by their keys. Each goes on until it is stopped. */
  readonly #motors = new Map<string, Camera>();
  /** How often each mechanical camera has been told something, by its key. A lost stop gives way to whatever follows it. */
  readonly #orders = new Map<string, number>();
  /** The cameras that have been stopped before their release, which then has nothing left to stop; by their keys. */
  readonly #halted = new Set<string>();
  /** The ends of the pauses after which lost stops are sent again. */
  readonly #pauses = new Set<() => void>();
  /** The one digital-PTZ view that takes step after step. */
  #stepping: { camera: Camera; timer: number } | undefined;

  constructor(options: CameraMovesOptions) {
    this.#options = options;
    this.#commands = new PtzCommands(options);
    window.addEventListener('online', () => this.repeatStops());
  }

  /** Moves a camera until the next call for it, whose direction may be `none`. */
  move(camera: Camera, direction: string): void {
    const key = this.#options.keyOf(camera);
    if (direction === none && this.#halted.has(key)) return;
    this.#halted.delete(key);
    if (isView(camera)) this.#endSteps();
    else this.#countOrder(key);
    if (direction === none) {
      this.#stop(camera);
    } else if (isView(camera)) {
      if (!this.#commands.move(camera, direction)) return;
      const timer = window.setInterval(() => this.#takeStep(camera, direction), STEP_INTERVAL);
      this.#stepping = { camera, timer };
    } else {
      this.#motors.set(key, camera);
      this.#sendInOrder(key, () => this.#commands.move(camera, direction) ?? this.#motors.delete(key));
    }
  }

  /** Sends a camera to one of its stored positions. */
  goToPreset(camera: Camera, presetId: ItemId): void {
    const key = this.#options.keyOf(camera);
    const send = () => this.#commands.recallPreset(camera, presetId);
    this.#halted.delete(key);
    if (isView(camera)) {
      send();
    } else {
      this.#countOrder(key);
      this.#sendInOrder(key, send);
    }
  }

  /** Stops cameras although they are still being steered. */
  stopAll(isMeant: IsMeant): void {
    const moving = [...this.#motors.values(), ...(this.#stepping ? [this.#stepping.camera] : [])];
    for (const camera of moving) {
      const key = this.#options.keyOf(camera);
      if (!isMeant(key)) continue;
      this.move(camera, none);
      this.#halted.add(key);
    }
  }

  /** Sends all lost stops again at once, since they may arrive now. */
  repeatStops(): void {
    for (const end of this.#pauses) end();
  }

  /** Calls when every command has been answered: at once, unless a camera has just moved. */
  whenAnswered(isMeant: IsMeant, proceed: () => void): void {
    this.#commands.whenAnswered(isMeant, proceed);
  }

  /** Gives false where the client library refuses a command at once. */
  attempt(camera: Camera, command: () => void): boolean {
    return this.#commands.attempt(camera, command);
  }

  #stop(camera: Camera): void {
    const key = this.#options.keyOf(camera);
    this.#motors.delete(key);
    const moves = this.#commands.listUnderWay(key).filter(({ isMove }) => isMove);
    const order = this.#getOrder(key);
    // What may follow takes the session from the recorder at once: a log-out, or another address.
    const moved = Object.assign(camera.cloneCamera(), { server: camera.server.snapshot() });
    const stop = this.#commands.move(moved, none);
    if (isView(camera)) return;
    void this.#repeatUntilTaken(camera, stop);
    for (const { answered } of moves) {
      // The stop may have overtaken the move, and then the camera would never stop.
      void answered.then(() => this.#getOrder(key) === order && this.#commands.move(moved, none));
    }
  }

  /** A stop that is lost, as in a dead spot, would leave the camera on the move when nobody looks. */
  async #repeatUntilTaken(camera: Camera, firstStop?: Command): Promise<void> {
    const isStillInUse = this.#options.watchUse(camera.server);
    const key = this.#options.keyOf(camera);
    const order = this.#getOrder(key);
    let stop = firstStop;
    for (const wait of STOP_REPEATS) {
      if (!stop || (await stop.answered)) return;
      await this.#pause(wait);
      await untilOnline();
      if (this.#getOrder(key) !== order || !isStillInUse()) return;
      stop = this.#commands.move(camera, none);
    }
  }

  #pause(milliseconds: number): Promise<void> {
    return new Promise((resolve) => {
      const end = () => {
        clearTimeout(timer);
        this.#pauses.delete(end);
        resolve();
      };
      const timer = setTimeout(end, milliseconds);
      this.#pauses.add(end);
    });
  }

  /**
   * Sets a motor going when the camera has taken what it was told before. Requests can overtake each other, and a late stop
   * would hold it up under the user's hand. What follows meanwhile takes the place of this.
   */
  #sendInOrder(cameraKey: string, send: () => void): void {
    const before = this.#commands.listUnderWay(cameraKey);
    if (before.length === 0) {
      send();
      return;
    }
    const order = this.#getOrder(cameraKey);
    const orderedAt = steadyNow();
    const answered = Promise.all(before.map((command) => command.answered));
    const patience = new Promise((resolve) => setTimeout(resolve, ORDER_PATIENCE));
    void Promise.race([answered, patience]).then(() => {
      const isLate = steadyNow() - orderedAt > COMMAND_PATIENCE; // the device has slept
      if (this.#getOrder(cameraKey) === order && !isLate) send();
    });
  }

  #getOrder(cameraKey: string): number {
    return this.#orders.get(cameraKey) ?? 0;
  }

  #countOrder(cameraKey: string): void {
    this.#orders.set(cameraKey, this.#getOrder(cameraKey) + 1);
  }

  #takeStep(camera: Camera, direction: string): void {
    const underWay = this.#commands.listUnderWay(this.#options.keyOf(camera));
    if (underWay.filter(({ isMove }) => isMove).length >= MOST_UNANSWERED_STEPS) return;
    if (!this.#commands.move(camera, direction)) this.#endSteps();
  }

  #endSteps(): void {
    clearInterval(this.#stepping?.timer);
    this.#stepping = undefined;
  }
}

/** No repeat is wasted while the device knows that it has no network. */
const untilOnline = () =>
  new Promise<unknown>((resolve) => {
    if (navigator.onLine) resolve(undefined);
    else window.addEventListener('online', resolve, { once: true });
  });
