import { randomUUID } from 'node:crypto';
import { videoExportFormatTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import { readUtcText } from '../dates';
import { type RouteTable, succeed } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { maySearch } from '../rights';
import type { Site } from '../Site';
import { visitorOf } from '../visitors';

const { mp4, ps, avi } = videoExportFormatTypes;
const FORMATS: readonly string[] = [mp4, ps, avi];

/** Recordings packed into files. */
export const exportRoutes = (site: Site): RouteTable => ({
  videoexport: (request) => {
    const { data } = request;
    if (!data.has('s')) return succeed({ formatTypes: FORMATS });

    if (!maySearch(visitorOf(site, request).group, 'exportVideo')) throw notPermitted();
    if (readUtcText(data.get('start')) >= readUtcText(data.get('end')))
      throw new Refusal('Nothing to export');
    const format = data.get('format') ?? '';
    if (!FORMATS.includes(format)) throw new Refusal('Unknown format');
    return succeed({ export_id: randomUUID(), filenames: [`${data.get('name')}.${format}`] });
  },
});
