import { publish } from '../../core/bus';

/** Says how the search plays. While another one is awaited, it says that instead. */
export class PlayText {
  #playing = '';
  #awaited: string | undefined;

  say = (text: string): void => {
    this.#playing = text;
    if (this.#awaited === undefined) publish('updatePlayStateDisplay', text);
  };

  /** @param text nothing when there is nothing more to wait for */
  sayAwaited(text: string | undefined): void {
    this.#awaited = text;
    publish('updatePlayStateDisplay', text ?? this.#playing);
  }
}
