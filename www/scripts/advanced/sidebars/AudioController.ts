/** Plays the microphone that the user listens to. */
export class AudioController {}
