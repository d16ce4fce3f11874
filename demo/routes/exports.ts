/*
 * Answers `videoexport`, which begins an export, tells how far it is, sends its files and ends it.
 * The parameters choose the case: `export` names one that is open, a request with neither `export`
 * nor `s` asks for the formats, and any other begins a new one. `site.exports` holds the open
 * exports between requests, and the id it gives out is what the client has to send from then on.
 */
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { videoExportStatusTypes } from '../../www/scripts/api-v2/head/states';
import { readUtcText } from '../dates';
import type { Export } from '../exports/Export';
import { packRecordings } from '../exports/exportFiles';
import { findInputs } from '../findInputs';
import { asDownload, type DemoReply, type RouteTable, succeed } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { maySearch } from '../rights';
import type { Site } from '../Site';
import { type Visitor, visitorOf } from '../visitors';

/** Recordings packed into files. */
export const exportRoutes = (site: Site): RouteTable => {
  const answerAbout = (id: string, data: URLSearchParams): DemoReply => {
    const asked = site.exports.find(id);
    const action = data.get('action');
    // For anything but a download the refusal comes with status 200, so a client has to read it
    // from the body.
    if (!asked) throw new Refusal('Unknown export', action === 'download' ? 404 : 200);
    if (action === 'download') return sendFile(asked, Number(data.get('file')));
    // Any other action, or none, is a question about progress.
    if (action !== 'finish') return succeed(asked.progress());
    site.exports.end(id);
    return succeed();
  };

  return {
    videoexport: async (request) => {
      const { data } = request;
      const named = data.get('export');
      if (named !== null) return answerAbout(named, data);
      if (!data.has('s')) return succeed({ formatTypes: site.exportFormats });

      const started = await startExport(site, visitorOf(site, request), data);
      const filenames = started.files.map(({ name }) => name);
      return succeed({ export_id: site.exports.open(started), filenames });
    },
  };
};

async function startExport(site: Site, visitor: Visitor, data: URLSearchParams): Promise<Export> {
  if (!maySearch(visitor.group, 'exportVideo')) throw notPermitted();
  const span = {
    start: readUtcText(data.get('start')).getTime(),
    end: readUtcText(data.get('end')).getTime(),
  };
  if (span.start >= span.end) throw new Refusal('Nothing to export');
  const format = data.get('format') ?? '';
  if (!site.exportFormats.includes(format)) throw new Refusal('Unknown format');
  // `||` makes an empty name count as a missing one.
  const name = data.get('name') || 'Export';
  return packRecordings(findInputs(visitor, data), visitor.recorder, span, { format, name });
}

function sendFile(asked: Export, index: number): DemoReply {
  // A missing `file` becomes 0 and so means the first file; text that is no number becomes NaN and
  // finds none.
  const file = asked.files[index];
  if (!file || asked.progress().status !== videoExportStatusTypes.completed) {
    throw new Refusal('There is no such file, or not yet.', 404);
  }
  const headers = { 'Content-Type': 'application/octet-stream', ...asDownload(file.name) };
  return {
    stream: (response) => {
      response.writeHead(200, headers);
      // Ending the export aborts this signal, and `pipeline` then destroys the response in the
      // middle of the file.
      const { whenEnded: signal } = asked;
      pipeline(Readable.from(file.write()), response, { signal }).catch((error: Error) => {
        // The head is already sent, so an error can no longer change the status. One that comes
        // from an ended export or a client that left is expected and not logged.
        const isCut = signal.aborted || response.errored || response.destroyed;
        if (!isCut) console.error('A file could not be written:', error);
      });
    },
  };
}
