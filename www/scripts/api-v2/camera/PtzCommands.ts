import { ptzDirections } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import type { ResponseStatus } from '../ResponseStatus';
import { isRefusal } from '../request/answers';
import type { Callback } from '../request/call';
import type { Answer } from '../request/sendCommand';
import type { Camera } from '../video';

export type CommandsOptions = {
  /** Stays the same when the recorder lists its cameras anew. */
  keyOf: (camera: Camera) => string;
  /** A command was refused at once: it wants a PTZ camera, and a resource key where the web service does. */
  onRefusal: (camera: Camera, refusal: unknown) => void;
};

/** Something that a camera has been told. */
export type Command = {
  cameraKey: string;
  /** Whether it sets the camera in motion until it is stopped. */
  isMove: boolean;
  answered: Promise<Answer>;
  /** Nothing as long as it is under way. */
  answer?: Answer;
};

/** Whether cameras are meant that have this key. */
export type IsMeant = (cameraKey: string) => boolean;

/** Tells cameras where to go, and knows what their web services have yet to answer. */
export class PtzCommands {
  readonly #options: CommandsOptions;
  readonly #underWay = new Set<Command>();

  constructor(options: CommandsOptions) {
    this.#options = options;
  }

  /** @returns nothing where the command is refused at once */
  move(camera: Camera, direction: string): Command | undefined {
    const isMove = direction !== ptzDirections.none;
    return this.#track(camera, isMove, (onAnswer) => camera.ptzMove(direction, onAnswer));
  }

  recallPreset(camera: Camera, presetId: ItemId): Command | undefined {
    return this.#track(camera, false, (onAnswer) => camera.recallPtzPreset(presetId, onAnswer));
  }

  /** Gives false where the client library refuses a command at once. */
  attempt(camera: Camera, command: () => void): boolean {
    try {
      command();
      return true;
    } catch (refusal) {
      this.#options.onRefusal(camera, refusal);
      return false;
    }
  }

  listUnderWay(camera: Camera): Command[] {
    const key = this.#options.keyOf(camera);
    return [...this.#underWay].filter(({ cameraKey }) => cameraKey === key);
  }

  /** Calls when every command has been answered: at once, unless there is one under way. */
  whenAnswered(isMeant: IsMeant, proceed: () => void): void {
    const commands = [...this.#underWay].filter(({ cameraKey }) => isMeant(cameraKey));
    if (commands.length === 0) proceed();
    else
      void Promise.all(commands.map(({ answered }) => answered)).then(() =>
        this.whenAnswered(isMeant, proceed),
      );
  }

  #track(camera: Camera, isMove: boolean, give: (onAnswer: Callback) => void): Command | undefined {
    let isSent = false;
    const told = new Promise<Answer>((resolve) => {
      isSent = this.attempt(camera, () => give((status) => resolve(readStatus(status))));
    });
    if (!isSent) return undefined;
    const answered = told.then((answer) => {
      command.answer = answer;
      this.#underWay.delete(command);
      return answer;
    });
    const command: Command = { cameraKey: this.#options.keyOf(camera), isMove, answered };
    this.#underWay.add(command);
    return command;
  }
}

function readStatus(status: ResponseStatus): Answer {
  if (status.success) return 'accepted';
  return isRefusal(status) ? 'refused' : 'unanswered';
}
