import { audioInputStreamFormatTypes } from '../../../api-v2/head/mediaTypes';

const { mp3, ogg, opus } = audioInputStreamFormatTypes;

/** What browsers call the formats, the best one first. */
const mediaTypes = [
  [mp3, 'audio/mp3'],
  [ogg, 'audio/ogg; codecs=vorbis'],
  [opus, 'audio/ogg; codecs=opus'],
] as const;

/** The format in which a web service is to send sound; none when the browser can play nothing of what is offered. */
export function chooseFormat(offered: readonly string[]): string | undefined {
  const player = new Audio();
  return mediaTypes.find(([name, type]) => offered.includes(name) && player.canPlayType(type) !== '')?.[0];
}
