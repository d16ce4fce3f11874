import { keepCalling } from '@brinmoor/chain/keepCalling';
import { steadyNow } from '@brinmoor/chain/steadyNow';
import { ptzDirections } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import { COMMAND_PATIENCE } from '../request/ajax';
import type { Answer } from '../request/sendCommand';
import type { Server } from '../Server';
import { renewLogin, TAP_PATIENCE } from '../server/renewLogin';
import type { Camera } from '../video';
import type { Command, PtzCommands } from './PtzCommands';

const { none } = ptzDirections;

/** Milliseconds that an order waits for the answer to the one before. */
const ORDER_PATIENCE = 1000;

/** Milliseconds until a stop is sent again that was not taken: soon at first, and later once a minute. */
const getPause = (attempts: number) => Math.min(500 * 2 ** attempts, 60_000);

/** So many times in a row, a recorder may refuse to stop what may be moving. By then it means it. */
const MOST_REFUSALS = 8;

export type MotorOptions = {
  /** Gives a way to ask later whether a recorder has stayed in use all the time since now. */
  watchUse: (server: Server) => () => boolean;
  /** Hears, once for each press, that a camera doesn't do what the user wants. */
  onFailure: (camera: Camera, answer: Exclude<Answer, 'accepted'>) => void;
};

/** A mechanical camera, which goes on moving until it takes something else. What the user wants last counts. */
export class Motor {
  readonly #key: string;
  readonly #commands: PtzCommands;
  readonly #options: MotorOptions;
  /** The camera, as long as it may be moving and is not being told to stop. */
  #moving: Camera | undefined;
  /** Another object for each wish, and for each series of stops. */
  #order = {};
  /** Whether it may have set off since it took the last stop. */
  #mayTurn = false;
  /** Whether it is to stop, and has taken neither that nor anything since. */
  #isToStop = false;
  #isTold = false;
  #endPause = () => {};

  constructor(key: string, commands: PtzCommands, options: MotorOptions) {
    this.#key = key;
    this.#commands = commands;
    this.#options = options;
  }

  get moving(): Camera | undefined {
    return this.#moving;
  }

  move(camera: Camera, direction: string): void {
    this.#moving = camera;
    void this.#setOff(camera, () => this.#commands.move(camera, direction));
  }

  goToPreset(camera: Camera, presetId: ItemId): void {
    this.#moving = undefined;
    void this.#setOff(camera, () => this.#commands.recallPreset(camera, presetId));
  }

  stop(camera: Camera): void {
    const moves = this.#commands.listUnderWay(this.#key).filter(({ isMove }) => isMove);
    // What may follow takes the session from the recorder at once: a log-out, or another address.
    const moved = Object.assign(camera.cloneCamera(), { server: camera.server.snapshot() });
    void this.#stopUntilTaken(camera, moved);
    if (moves.length === 0) return;
    // The stop may have overtaken the move, and then the camera would never stop.
    const order = this.#order;
    void Promise.all(moves.map(({ answered }) => answered)).then(() => {
      if (this.#order === order) void this.#stopUntilTaken(camera, moved);
    });
  }

  /** Sends a lost stop again at once, since it may arrive now. */
  hurry(): void {
    this.#endPause();
  }

  /** Takes the place of whatever was wanted so far. Gives a way to ask later whether anything has taken its own place. */
  #begin(): () => boolean {
    const order = {};
    this.#order = order;
    this.#endPause();
    return () => this.#order === order;
  }

  async #setOff(camera: Camera, send: () => Command | undefined): Promise<void> {
    const isWanted = this.#begin();
    this.#isTold = false;
    const wishedAt = steadyNow();
    const before = this.#commands.listUnderWay(this.#key);
    // Requests can overtake each other, and a late stop would hold the camera up under the user's hand.
    if (before.length > 0)
      await Promise.race([Promise.all(before.map(({ answered }) => answered)), endOfPatience()]);
    if (!isWanted()) return;
    const hasSlept = steadyNow() - wishedAt > COMMAND_PATIENCE;
    const answer = hasSlept ? undefined : await this.#sendWithLogin(camera, send, isWanted);
    if (!isWanted()) return;
    if (answer === 'accepted') this.#isToStop = false;
    else if (answer) this.#report(camera, answer);
    // Whatever was to end with this goes on.
    if (this.#isToStop) void this.#stopUntilTaken(camera);
  }

  /** Sends it once more where only the log-in was missing, and the user still waits for it. */
  async #sendWithLogin(
    camera: Camera,
    send: () => Command | undefined,
    isWanted: () => boolean,
  ): Promise<Answer | undefined> {
    const { sessionId } = camera.server;
    const answer = await this.#hear(send());
    if (answer !== 'refused' || !(await renewLogin(camera.server, sessionId)) || !isWanted()) return answer;
    return this.#hear(send());
  }

  async #hear(command: Command | undefined): Promise<Answer | undefined> {
    if (!command) this.#moving = undefined;
    const answer = await command?.answered;
    if (command?.isMove && answer !== 'refused') this.#mayTurn = true;
    return answer;
  }

  /**
   * A stop that is lost, as in a dead spot, would leave the camera on the move when nobody looks.
   *
   * @param moved the camera under the log-in that the first one needs
   */
  async #stopUntilTaken(camera: Camera, moved = camera): Promise<void> {
    const isWanted = this.#begin();
    const isStillInUse = this.#options.watchUse(camera.server);
    const begunAt = steadyNow();
    let refusals = 0;
    this.#isToStop = true;
    for (let attempts = 1; isWanted() && (attempts === 1 || isStillInUse()); attempts += 1) {
      const { sessionId } = camera.server;
      this.#moving = undefined;
      const answer = await this.#commands.move(attempts === 1 ? moved : camera, none)?.answered;
      if (answer === 'accepted') {
        this.#isToStop = false;
        this.#mayTurn = false;
      }
      if (!answer || answer === 'accepted' || !isWanted()) return;
      refusals = answer === 'refused' ? refusals + 1 : 0;
      // Who may not steer a camera has not set it in motion either.
      const isMeant = refusals > 0 && (!this.#mayTurn || refusals === MOST_REFUSALS);
      if (isMeant || steadyNow() - begunAt > TAP_PATIENCE) this.#report(camera, answer);
      if (isMeant) {
        this.#isToStop = false;
        return;
      }
      this.#moving = camera;
      if (refusals > 0)
        void renewLogin(camera.server, sessionId).then((isAnew) => isAnew && isWanted() && this.hurry());
      await this.#pause(getPause(attempts));
      await untilOnline();
    }
  }

  #report(camera: Camera, answer: Exclude<Answer, 'accepted'>): void {
    if (!this.#isTold) this.#options.onFailure(camera, answer);
    this.#isTold = true;
  }

  #pause(milliseconds: number): Promise<void> {
    return new Promise((resolve) => {
      const endClock = keepCalling(() => this.#endPause(), milliseconds);
      this.#endPause = () => {
        endClock();
        resolve();
      };
    });
  }
}

const endOfPatience = () => new Promise((resolve) => setTimeout(resolve, ORDER_PATIENCE));

/** No repeat is wasted while the device knows that it has no network. */
const untilOnline = () =>
  new Promise<unknown>((resolve) => {
    if (navigator.onLine) resolve(undefined);
    else window.addEventListener('online', resolve, { once: true });
  });
