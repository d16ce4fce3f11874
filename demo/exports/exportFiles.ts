import { sumBy } from 'es-toolkit';
import { videoExportFormatTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import type { Inputs } from '../findInputs';
import type { Span } from '../pictures/motion';
import { Refusal } from '../Refusal';
import { recordingsOf } from '../recordings';
import type { AudioDevice, Camera, Recorder } from '../site/records';
import { Export, type ExportFile } from './Export';
import { sizeOfVideo, type VideoFormat, writeVideo } from './recordedVideo';
import { sizeOfSound, writeSound } from './writeSound';
import { writeZip } from './writeZip';

const { ps, avi, eplayer, psZip, mp4, psx, mov } = videoExportFormatTypes;

/** Those that a newcomer is offered: whatever they pick plays. */
export const PLAYABLE_FORMATS: readonly string[] = [mp4, mov, psZip];

/**
 * What a file ends in, and what it holds: one camera's video, with each sound in a file beside it, or a ZIP file with all inputs.
 * Those formats that only the recorders' own programs make are the same under another name.
 */
const FORMATS = new Map<string, { ending: string; video?: VideoFormat }>([
  [mp4, { ending: 'mp4', video: 'mp4' }],
  [mov, { ending: 'mov', video: 'mov' }],
  [avi, { ending: 'avi', video: 'mp4' }],
  [psZip, { ending: 'zip' }],
  [ps, { ending: 'ps' }],
  [psx, { ending: 'psx' }],
  [eplayer, { ending: 'exe' }],
]);

type Recorded<Device> = { device: Device; recordings: readonly Span[] };

/** Packs what was recorded of some inputs into files of a format. Inputs without recordings are left out. */
export async function packRecordings(
  { cameras, microphones }: Inputs,
  recorder: Recorder,
  span: Span,
  { format, name }: { format: string; name: string },
): Promise<Export> {
  const kind = FORMATS.get(format);
  if (!kind) throw new Refusal('Unknown format');
  const { ending, video } = kind;
  const videos = await findRecorded(cameras, recorder, span);
  const sounds = await findRecorded(microphones, recorder, span);
  const recorded = sumBy(
    [...videos, ...sounds].flatMap(({ recordings }) => recordings),
    lengthOf,
  );

  const soundFile = ({ device }: Recorded<AudioDevice>, title: string): ExportFile => ({
    name: `${title}.wav`,
    size: sizeOfSound(device, span),
    write: () => writeSound(device, recorder, span),
  });

  if (video) {
    const titleOf = ({ device }: Recorded<Camera>) =>
      cameras.length === 1 ? name : `${name} - ${device.name}`;
    // An export of nothing says what it would have held, and fails.
    const held = recorded > 0 ? videos : cameras.map((device) => ({ device, recordings: [] }));
    const files = [
      ...held.map((one) => videoFile(one, span, `${titleOf(one)}.${ending}`, video)),
      ...sounds.map((one) => soundFile(one, `${name} - ${one.device.name}`)),
    ];
    return new Export(withOwnNames(files), recorded);
  }

  const parts = withOwnNames([
    ...videos.map((one) => videoFile(one, span, `${one.device.name}.mp4`, 'mp4')),
    ...sounds.map((one) => soundFile(one, one.device.name)),
  ]);
  const size = sumBy(parts, (part) => part.size);
  const whole = { name: `${name}.${ending}`, size, write: () => writeZip(parts) };
  return new Export(withOwnNames([whole]), recorded);
}

const lengthOf = ({ start, end }: Span) => end - start;

async function findRecorded<Device extends Camera | AudioDevice>(
  devices: readonly Device[],
  recorder: Recorder,
  span: Span,
): Promise<Recorded<Device>[]> {
  const found = devices.map(async (device) => ({
    device,
    recordings: await recordingsOf(device, recorder, span),
  }));
  return (await Promise.all(found)).filter(({ recordings }) => recordings.length > 0);
}

function videoFile(
  { device, recordings }: Recorded<Camera>,
  span: Span,
  name: string,
  format: VideoFormat,
): ExportFile {
  const video = { clip: device.clip ?? device.scene, recordings, span };
  return { name, size: sizeOfVideo(video), write: () => writeVideo(video, format) };
}

/** What a file system has in no name. */
const FORBIDDEN = /[\\/:*?"<>|]/g;

/** Devices may share a name, or have one that is none for a file. */
function withOwnNames(files: readonly ExportFile[]): ExportFile[] {
  const taken = new Set<string>();
  return files.map((file) => {
    const [, title = '', ending = ''] = file.name.replaceAll(FORBIDDEN, '-').match(/^(.*)(\.\w+)$/) ?? [];
    let name = title + ending;
    for (let number = 2; taken.has(name); number++) name = `${title} (${number})${ending}`;
    taken.add(name);
    return { ...file, name };
  });
}
