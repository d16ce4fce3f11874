import { keepCalling } from '@brinmoor/chain/keepCalling';
import { steadyNow } from '@brinmoor/chain/steadyNow';
import { ptzDirections } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import { COMMAND_PATIENCE } from '../request/ajax';
import type { Answer } from '../request/sendCommand';
import { renewLogin, TAP_PATIENCE } from '../server/renewLogin';
import type { Camera } from '../video';
import type { Command, PtzCommands } from './PtzCommands';

const { none } = ptzDirections;

/** Milliseconds that an order waits for the answer to the one before. */
const ORDER_PATIENCE = 1000;

/** Milliseconds until a stop is sent again that was not taken: soon at first, and later once a minute. */
const getPause = (attempts: number) => Math.min(500 * 2 ** attempts, 60_000);

/** So many times in a row, a recorder may refuse to stop what may be moving, though its log-in holds. By then it means it. */
const MOST_REFUSALS = 8;

/** Milliseconds that a log-out waits for a stop to be taken. */
const LAST_PATIENCE = 4000;

export type MotorOptions = {
  /** Hears, once for each press, that a camera doesn't do what the user wants. */
  onFailure: (camera: Camera, answer: Exclude<Answer, 'accepted'>) => void;
};

/** What the user wants of the camera. */
type Wish = {
  readonly kind: 'move' | 'preset' | 'stop';
  readonly givenAt: number;
  /** Whether the camera is to stop if it doesn't take this. */
  isToStop: boolean;
  hasLeft: boolean;
  /** Milliseconds. How long a press has lasted that has ended before its move could leave. */
  duration?: number;
  isTold: boolean;
};

/** A mechanical camera, which goes on moving until it takes something else. What the user wants last counts. */
export class Motor {
  readonly #commands: PtzCommands;
  readonly #options: MotorOptions;
  #camera: Camera;
  #wish: Wish | undefined;
  /** What has left since the camera has last taken a stop or a preset, and may have set it in motion. */
  #moves: readonly Command[] = [];
  #stopping: Promise<void> = Promise.resolve();
  #endPause = () => {};

  constructor(camera: Camera, commands: PtzCommands, options: MotorOptions) {
    this.#camera = camera;
    this.#commands = commands;
    this.#options = options;
  }

  /** Under the log-in that counts now. */
  get camera(): Camera {
    return this.#camera;
  }

  /** Whether somebody holds it. */
  get isHeld(): boolean {
    return this.#wish?.kind === 'move';
  }

  /** Whether it may do so by now what they want. */
  get isMoving(): boolean {
    return this.isHeld && this.#mayMove;
  }

  /** Whether it may be on the move, and nobody holds it. */
  get isToStop(): boolean {
    return this.#wish?.kind === 'stop' && this.#mayMove;
  }

  get #mayMove(): boolean {
    return this.#moves.some(({ answer }) => answer !== 'refused');
  }

  move(camera: Camera, direction: string): void {
    void this.#setOff(camera, 'move', () => this.#commands.move(camera, direction));
  }

  goToPreset(camera: Camera, presetId: ItemId): void {
    void this.#setOff(camera, 'preset', () => this.#commands.recallPreset(camera, presetId));
  }

  /** The press has ended. A short one may not have left yet, and then lasts as long later. */
  release(camera: Camera): void {
    const wish = this.#wish;
    if (wish?.kind === 'move' && !wish.hasLeft) wish.duration ??= steadyNow() - wish.givenAt;
    else this.stop(camera);
  }

  stop(camera = this.#camera): void {
    // What may follow takes the session from the recorder at once: a log-out, or another address.
    const moved = Object.assign(camera.cloneCamera(), { server: camera.server.snapshot() });
    const wish = this.#begin(camera, 'stop');
    if (this.#mayMove) this.#stopping = this.#stopUntilTaken(wish, moved);
    else this.#commands.move(camera, none); // only a preset may move it, or somebody else
  }

  /** Resolves when the camera has taken its stop. Where it doesn't within some seconds, it is left alone, and the user is told. */
  async leave(): Promise<void> {
    const stopping = this.#stopping;
    const isOver = new Promise((resolve) => setTimeout(resolve, LAST_PATIENCE));
    await Promise.race([stopping, isOver]);
    if (this.#stopping !== stopping || !this.#wish || !this.isToStop) return;
    this.#report(this.#wish, 'unanswered');
    this.#moves = [];
    this.#endPause();
  }

  /** Sends a lost stop again at once, since it may arrive now. */
  hurry(camera = this.#camera): void {
    this.#camera = camera;
    this.#endPause();
  }

  /** Takes the place of whatever was wanted so far. */
  #begin(camera: Camera, kind: Wish['kind']): Wish {
    const { kind: before, isToStop = false, isTold = false } = this.#wish ?? {};
    const wish: Wish = {
      kind,
      givenAt: steadyNow(),
      isToStop: isToStop || (before === 'stop' && this.#mayMove),
      hasLeft: false,
      isTold: kind === 'stop' && isTold, // it belongs to the same press
    };
    this.#camera = camera;
    this.#wish = wish;
    this.#endPause();
    return wish;
  }

  async #setOff(camera: Camera, kind: 'move' | 'preset', send: () => Command | undefined): Promise<void> {
    const wish = this.#begin(camera, kind);
    const isWanted = () => this.#wish === wish;
    const before = this.#commands.listUnderWay(camera);
    // Requests can overtake each other, and a late stop would hold the camera up under the user's hand.
    if (before.length > 0)
      await Promise.race([Promise.all(before.map(({ answered }) => answered)), endOfPatience()]);
    if (!isWanted()) return;
    wish.hasLeft = true;
    const hasSlept = steadyNow() - wish.givenAt > COMMAND_PATIENCE;
    const answer = hasSlept ? undefined : await this.#sendWithLogin(camera, wish, send);
    if (!isWanted()) return;
    if (answer === 'accepted') wish.isToStop = false;
    else if (answer) this.#report(wish, answer);
    if (wish.isToStop && this.#mayMove) this.stop(camera);
  }

  /** Sends it once more where only the log-in was missing, and the user still waits for it. */
  async #sendWithLogin(
    camera: Camera,
    wish: Wish,
    send: () => Command | undefined,
  ): Promise<Answer | undefined> {
    const { sessionId } = camera.server;
    const answer = await this.#hear(wish, send());
    if (answer !== 'refused' || this.#wish !== wish) return answer;
    const login = await renewLogin(camera.server, sessionId);
    return login === 'renewed' && this.#wish === wish ? this.#hear(wish, send()) : answer;
  }

  async #hear(wish: Wish, command: Command | undefined): Promise<Answer | undefined> {
    const before = this.#moves;
    if (command && wish.kind === 'move') {
      this.#moves = [...before, command];
      if (wish.duration !== undefined)
        setTimeout(() => this.#wish === wish && this.stop(this.#camera), wish.duration);
    }
    const answer = await command?.answered;
    if (answer === 'accepted' && wish.kind === 'preset') this.#forget(before);
    return answer;
  }

  /** The camera has taken something that ends these moves. One that was still under way may have come later. */
  #forget(moves: readonly Command[]): void {
    this.#moves = this.#moves.filter((move) => !moves.includes(move));
  }

  /**
   * A stop that is lost, as in a dead spot, would leave the camera on the move when nobody looks.
   *
   * @param moved the camera under the log-in that the first one needs
   */
  async #stopUntilTaken(wish: Wish, moved: Camera): Promise<void> {
    const isWanted = () => this.#wish === wish && this.#mayMove;
    let refusals = 0;
    for (let attempts = 1; isWanted(); attempts += 1) {
      const hasLeft = moved.server.isLoggedIn() && !this.#camera.server.isLoggedIn();
      const camera = attempts === 1 || hasLeft ? moved : this.#camera;
      const { server } = camera;
      const { sessionId } = server;
      const before = this.#moves.filter(({ answer }) => answer);
      const answer = await this.#commands.move(camera, none)?.answered;
      if (!answer) return;
      if (answer === 'accepted') {
        this.#forget(before);
        await Promise.all(this.#moves.map(({ answered }) => answered)); // this stop may have overtaken them
        continue;
      }
      const login = answer === 'refused' && isWanted() ? await renewLogin(server, sessionId) : undefined;
      if (!isWanted()) return;
      if (login === 'holds') refusals += 1;
      if (refusals === MOST_REFUSALS || steadyNow() - wish.givenAt > TAP_PATIENCE) this.#report(wish, answer);
      if (refusals === MOST_REFUSALS) this.#moves = [];
      else if (login !== 'renewed') await this.#pause(getPause(attempts));
      await untilOnline();
    }
  }

  #report(wish: Wish, answer: Exclude<Answer, 'accepted'>): void {
    if (!wish.isTold) this.#options.onFailure(this.#camera, answer);
    wish.isTold = true;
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
