/** `end`: the reply ends as if there were no more to hear. `cut`: the connection breaks. */
export type SoundFault = 'end' | 'cut';

/** A piece of sound that was posted to a speaker, and when it had arrived, in milliseconds since 1970. */
export type TalkBack = { device: number; type: string; bytes: number[]; time: number };

/** Sound, live and recorded, and talk-back. */
export type SoundSteering = {
  /** How many replies with sound are open, live and recorded. */
  openSounds(): number;
  /** No sound arrives any more, also where somebody begins to listen. The replies stay open. */
  pauseSound(): void;
  /** What was held back comes in one burst. */
  resumeSound(): void;
  /** Lets a fault happen once to every open reply with sound. */
  disturbSound(fault: SoundFault): void;
  /** How fast the clocks of the microphones run: 1.001 gives 1001 live samples where 1000 are due. */
  setSoundClock(rate: number): void;
  /** Sends sound in pieces of so many bytes, be it half a sample; without a number, as it comes. */
  setSoundPieces(bytes?: number): void;
  /** The newest pieces of talk-back, oldest first. */
  talkBack(): TalkBack[];
};
