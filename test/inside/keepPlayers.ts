/**
 * Keeps every player of a sound file that the page makes, and knows by that what has been heard: these go past the audio
 * context that `tapSound` listens to.
 */
const players: HTMLAudioElement[] = [];

window.Audio = new Proxy(window.Audio, {
  construct(...given) {
    const player: HTMLAudioElement = Reflect.construct(...given);
    players.push(player);
    return player;
  },
});

Object.assign(window, {
  /** The files that have been played, or are to be, and whether they were heard to their end. */
  listSounds: () =>
    players.map(({ src, ended }) => ({ file: src.slice(src.lastIndexOf('/') + 1), isHeard: ended })),
});
