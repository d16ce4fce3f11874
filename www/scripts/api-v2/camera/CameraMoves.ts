import { followReturns } from '@brinmoor/chain/sendInTurn';
import { ptzDirections, ptzTypes } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';
import type { Camera } from '../video';
import type { DigitalPtzView } from '../video/DigitalPtzView';
import { learnPlace } from './learnPlace';
import { Motor, type MotorOptions } from './Motor';
import { type CommandsOptions, type IsMeant, PtzCommands } from './PtzCommands';

const { none } = ptzDirections;

/** Milliseconds from one step of a digital-PTZ view to the next, while a direction is held. */
const STEP_INTERVAL = 50;

/** On a slow network, more steps than these would pile up and go on after the release. */
const MOST_UNANSWERED_STEPS = 2;

/** What differs from client to client. */
export type CameraMovesOptions = CommandsOptions &
  MotorOptions & {
    /** It is known where a digital-PTZ view looks, which has been steered. */
    onPlaceKnown?: (view: DigitalPtzView) => void;
  };

const isView = ({ ptzType }: Camera) => ptzType === ptzTypes.digital;

/** Steers the cameras of a client, and sees to it that whatever it has set in motion comes to rest. */
export class CameraMoves {
  readonly #options: CameraMovesOptions;
  readonly #commands: PtzCommands;
  /** The mechanical cameras that were ever steered, by their keys. */
  readonly #motors = new Map<string, Motor>();
  /** The cameras that have been stopped before their release, which then has nothing left to stop; by their keys. */
  readonly #halted = new Set<string>();
  /** The one digital-PTZ view that takes step after step. */
  #stepping: { camera: Camera; timer: number } | undefined;

  constructor(options: CameraMovesOptions) {
    this.#options = options;
    this.#commands = new PtzCommands(options);
    const hurry = () => {
      for (const motor of this.#motors.values()) motor.hurry();
    };
    window.addEventListener('online', hurry);
    followReturns(hurry);
  }

  /** Moves a camera until the next call for it, whose direction may be `none`. */
  move(camera: Camera, direction: string): void {
    const key = this.#options.keyOf(camera);
    const isStop = direction === none;
    if (isStop && this.#halted.has(key)) return;
    this.#halted.delete(key);
    if (isView(camera)) this.#step(camera, direction);
    else if (isStop) this.#motorOf(camera).release(camera);
    else this.#motorOf(camera).move(camera, direction);
  }

  /** Sends a camera to one of its stored positions. */
  goToPreset(camera: Camera, presetId: ItemId): void {
    this.#halted.delete(this.#options.keyOf(camera));
    if (isView(camera)) {
      this.#commands.recallPreset(camera, presetId);
      void this.#learnPlace(camera);
    } else this.#motorOf(camera).goToPreset(camera, presetId);
  }

  /** Whether somebody holds a camera that may have set off by now. */
  isMoving(camera: Camera): boolean {
    return this.#motors.get(this.#options.keyOf(camera))?.isMoving ?? false;
  }

  /** Stops cameras although they are still being steered, and sends lost stops again. */
  stopAll(isMeant: IsMeant): void {
    for (const [key, motor] of this.#motors) {
      if (!isMeant(key)) continue;
      if (motor.isHeld) {
        motor.stop();
        this.#halted.add(key);
      } else motor.hurry();
    }
    const view = this.#stepping?.camera;
    if (!view || !isMeant(this.#options.keyOf(view))) return;
    this.#step(view, none);
    this.#halted.add(this.#options.keyOf(view));
  }

  /** Stops cameras whose log-in is about to end, and calls when they stand still: at once, unless one has just moved. */
  endAll(isMeant: IsMeant, proceed: () => void): void {
    this.stopAll(isMeant);
    const restless = [...this.#motors].filter(([key, motor]) => isMeant(key) && motor.isToStop);
    const goOn = () => this.whenAnswered(isMeant, proceed);
    if (restless.length === 0) goOn();
    else void Promise.all(restless.map(([, motor]) => motor.leave())).then(goOn);
  }

  /** A recorder has a new log-in, and with it the chance to stop what the lost one has left on the move. */
  resume(server: Server): void {
    for (const [key, motor] of this.#motors) {
      const camera = Object.assign(motor.camera.cloneCamera(), { server });
      if (this.#options.keyOf(camera) === key) motor.hurry(camera);
    }
  }

  /** Calls when every command has been answered: at once, unless a camera has just moved. */
  whenAnswered(isMeant: IsMeant, proceed: () => void): void {
    this.#commands.whenAnswered(isMeant, proceed);
  }

  /** Gives false where the client library refuses a command at once. */
  attempt(camera: Camera, command: () => void): boolean {
    return this.#commands.attempt(camera, command);
  }

  #motorOf(camera: Camera): Motor {
    const key = this.#options.keyOf(camera);
    const motor = this.#motors.get(key) ?? new Motor(camera, this.#commands, this.#options);
    this.#motors.set(key, motor);
    return motor;
  }

  #step(view: Camera, direction: string): void {
    this.#endSteps();
    const isSent = this.#commands.move(view, direction) !== undefined;
    if (direction === none) void this.#learnPlace(view);
    if (!isSent || direction === none) return;
    const timer = window.setInterval(() => this.#takeStep(view, direction), STEP_INTERVAL);
    this.#stepping = { camera: view, timer };
  }

  #takeStep(view: Camera, direction: string): void {
    const underWay = this.#commands.listUnderWay(view);
    if (underWay.filter(({ isMove }) => isMove).length >= MOST_UNANSWERED_STEPS) return;
    if (!this.#commands.move(view, direction)) this.#endSteps();
  }

  async #learnPlace(camera: Camera): Promise<void> {
    const { digitalPtzView } = camera;
    await learnPlace(camera);
    if (digitalPtzView) this.#options.onPlaceKnown?.(digitalPtzView);
  }

  #endSteps(): void {
    clearInterval(this.#stepping?.timer);
    this.#stepping = undefined;
  }
}
