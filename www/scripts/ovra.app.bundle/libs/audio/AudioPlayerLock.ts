/** What the user does to a page, and browsers take for the permission to play sound. */
const GESTURES = ['pointerup', 'touchend', 'click', 'keydown'] as const;

/**
 * Owns the one audio context that sound is played with. Browsers lock it until the user has done something with the page;
 * where that has happened already, it runs at once.
 */
export class AudioPlayerLock {
  readonly #onChange: () => void;
  #context: AudioContext | undefined;

  /** @param onChange called when it has been locked or unlocked */
  constructor(onChange: () => void) {
    this.#onChange = onChange;
  }

  isLocked(): boolean {
    return this.#context?.state !== 'running';
  }

  /** To be called within the gesture, where there is one. Else the next one unlocks it. */
  unlock(): AudioContext {
    this.#context ??= this.#open();
    this.#resume();
    return this.#context;
  }

  #open(): AudioContext {
    const context = new AudioContext();
    context.onstatechange = () => {
      for (const gesture of GESTURES) {
        if (this.isLocked()) window.addEventListener(gesture, this.#resume, true);
        else window.removeEventListener(gesture, this.#resume, true);
      }
      this.#onChange();
    };
    for (const gesture of GESTURES) window.addEventListener(gesture, this.#resume, true);
    return context;
  }

  readonly #resume = () => {
    // Refused without a gesture. The state tells whether it has worked.
    if (this.isLocked()) this.#context?.resume().catch(() => {});
  };
}
