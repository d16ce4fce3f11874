import { randomUUID } from 'node:crypto';
import { sumBy } from 'es-toolkit';
import { videoExportFormatTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import { videoExportStatusTypes } from '../../www/scripts/api-v2/head/states';
import { readClip } from '../clips/clipFiles';
import { readUtcText } from '../dates';
import { Export, type ExportFile } from '../Export';
import { findInputs } from '../findInputs';
import { asDownload, type DemoReply, type RouteTable, succeed } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { recordingsOf } from '../recordings';
import { maySearch } from '../rights';
import type { Site } from '../Site';
import type { Camera } from '../site/records';
import { type Visitor, visitorOf } from '../visitors';

const { ps, avi, eplayer, psZip, mp4, psx, mov } = videoExportFormatTypes;

/** The formats of ordinary players hold one camera; those of the recorders hold all inputs in one file. */
const FORMATS = new Map<string, { extension: string; holdsAll: boolean }>([
  [mp4, { extension: 'mp4', holdsAll: false }],
  [avi, { extension: 'avi', holdsAll: false }],
  [mov, { extension: 'mov', holdsAll: false }],
  [ps, { extension: 'ps', holdsAll: true }],
  [psx, { extension: 'psx', holdsAll: true }],
  [psZip, { extension: 'zip', holdsAll: true }],
  [eplayer, { extension: 'exe', holdsAll: true }],
]);

/** Recordings packed into files. Whoever knows the id of an export may ask about it. */
export const exportRoutes = (site: Site): RouteTable => {
  const running = new Map<string, Export>();

  const answerAbout = (id: string, data: URLSearchParams): DemoReply => {
    const asked = running.get(id);
    if (!asked) throw new Refusal('Unknown export', data.get('action') === 'download' ? 404 : 200);
    if (data.get('action') === 'download') return sendFile(asked, Number(data.get('file')));
    if (data.get('action') !== 'finish') return succeed(asked.progress());
    running.delete(id);
    return succeed();
  };

  return {
    videoexport: async (request) => {
      const { data } = request;
      for (const [id, { isExpired }] of running) if (isExpired) running.delete(id);
      const named = data.get('export');
      if (named !== null) return answerAbout(named, data);
      if (!data.has('s')) return succeed({ formatTypes: [...FORMATS.keys()] });

      const started = await startExport(visitorOf(site, request), data);
      const id = randomUUID();
      running.set(id, started);
      return succeed({ export_id: id, filenames: started.files.map(({ name }) => name) });
    },
  };
};

async function startExport(visitor: Visitor, data: URLSearchParams): Promise<Export> {
  if (!maySearch(visitor.group, 'exportVideo')) throw notPermitted();
  const span = {
    start: readUtcText(data.get('start')).getTime(),
    end: readUtcText(data.get('end')).getTime(),
  };
  if (span.start >= span.end) throw new Refusal('Nothing to export');
  const { cameras, microphones } = findInputs(visitor, data);
  const recordings = await Promise.all(
    [...cameras, ...microphones].map((input) => recordingsOf(input, visitor.recorder, span)),
  );
  const recorded = sumBy(recordings.flat(), ({ start, end }) => end - start);
  return new Export(filesOf(cameras, data), recorded);
}

function filesOf(cameras: readonly Camera[], data: URLSearchParams): ExportFile[] {
  const format = FORMATS.get(data.get('format') ?? '');
  if (!format) throw new Refusal('Unknown format');
  const name = data.get('name') || 'Export';
  const fileOf = (title: string, camera?: Camera): ExportFile => ({
    name: `${title}.${format.extension}`,
    clip: camera?.clip ?? 'entrance',
  });
  if (format.holdsAll || cameras.length < 2) return [fileOf(name, cameras[0])];
  return cameras.map((camera) => fileOf(`${name} - ${camera.name}`, camera));
}

function sendFile(asked: Export, index: number): DemoReply {
  const file = asked.files[index];
  if (!file || asked.progress().status !== videoExportStatusTypes.completed) {
    throw new Refusal('There is no such file, or not yet.', 404);
  }
  return { body: readClip(file.clip), headers: asDownload(file.name) };
}
