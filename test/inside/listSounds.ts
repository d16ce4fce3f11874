/** Notes every sound file that the page plays, such as the one of an alarm, and whether it was heard to its end. */
type Played = { file: string; isHeard: boolean };

const played: Played[] = [];
/** What was read or decoded, by the file that it comes from. */
const files = new WeakMap<object, string>();

const { arrayBuffer } = Response.prototype;
Response.prototype.arrayBuffer = async function () {
  const bytes = await arrayBuffer.call(this);
  files.set(bytes, this.url.slice(this.url.lastIndexOf('/') + 1));
  return bytes;
};

const { decodeAudioData } = BaseAudioContext.prototype;
BaseAudioContext.prototype.decodeAudioData = async function (bytes) {
  const sound = await decodeAudioData.call(this, bytes);
  files.set(sound, files.get(bytes) ?? '');
  return sound;
};

const { start } = AudioBufferSourceNode.prototype;
AudioBufferSourceNode.prototype.start = function (...when) {
  const file = this.buffer && files.get(this.buffer);
  if (file) {
    const sound = { file, isHeard: false };
    played.push(sound);
    this.addEventListener('ended', () => {
      sound.isHeard = true;
    });
  }
  start.apply(this, when);
};

Object.assign(window, { listSounds: () => played });
