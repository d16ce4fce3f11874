import { countWhile, type Spanning } from '@brinmoor/recordings';
import type { SearchSourceRange, Source } from '@brinmoor/renderer';
import * as KZWEB2 from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import type { ArchiveCamera } from '../../types/ArchiveCamera';
import type { MetadataItem } from '../search/Metadata';
import { describeStream } from './LivePlayerSources';

type Ranges = readonly SearchSourceRange[];

const { jpeg, transcodedJpeg } = KZWEB2.cameraFormats;

const build = (
  path: string,
  camera: KZWEB2.Camera,
  searchId: string,
  format: string,
  candidate: Pick<Source, 'key' | 'quality' | 'ranges'>,
): Source => {
  const { server, id } = camera;
  const query = `s=${server.sessionId}&search_id=${searchId}&camera=${id}&format=${format}`;
  return {
    ...describeStream(camera),
    ...candidate,
    type: 'video/x-kzws-JPEG',
    src: `${server.service.url()}${path}?${query}`,
  };
};

/** The ways in which what a camera has recorded can be had. */
export const SearchPlayerSources = {
  httpPollingJPEG: (camera: KZWEB2.Camera, searchId: string, ranges: Ranges): Source =>
    build(urls.searchVideo, camera, searchId, jpeg, { key: 'http-polling-jpeg', quality: 10, ranges }),

  httpPollingTranscodedJPEG: (
    camera: KZWEB2.Camera,
    searchId: string,
    ranges: Ranges,
    quality: number,
  ): Source =>
    build(urls.searchVideo, camera, searchId, transcodedJpeg, {
      key: 'http-polling-transcoded-jpeg',
      quality,
      ranges,
    }),

  /** Of web services that move the search by themselves. */
  legacyHTTPPollingJPEG: (camera: KZWEB2.Camera, searchId: string, ranges: Ranges): Source =>
    build(urls.video, camera, searchId, jpeg, { key: 'http-polling-jpeg', ranges }),

  legacyHTTPPollingTranscodedJPEG: (
    camera: KZWEB2.Camera,
    searchId: string,
    ranges: Ranges,
    quality: number,
  ): Source =>
    build(urls.video, camera, searchId, transcodedJpeg, {
      key: 'http-polling-transcoded-jpeg',
      quality,
      ranges,
    }),

  /** @param archiveHost the address of the archive's search service, beside which its clips lie */
  cloudDriveMP4: (
    { id, frameRate }: Pick<ArchiveCamera, 'id' | 'frameRate'>,
    archiveHost: string,
    ranges: Ranges,
  ): Source => {
    const origin = new URL(archiveHost).origin.replace('gateway', 'archive');
    return {
      key: 'cloud-drive-mp4',
      type: 'application/x-kzsv-MP4',
      src: `${origin}/camera/${id}/getbyid`,
      fps: frameRate,
      ranges,
    };
  },
};

/** Where a cloud archive has clips of a camera, in the order of time. One that lies within another is left out. */
export function getCloudSearchRanges(item: MetadataItem): SearchSourceRange[] {
  const clips = item
    .playableEvents()
    .flatMap(({ start, end, svClipId }) => (svClipId ? { start, end, xSvClipId: svClipId } : []))
    .toSorted((one, other) => +one.start - +other.start || +other.end - +one.end);
  let latest = Number.NEGATIVE_INFINITY;
  return clips.filter(({ end }) => {
    const isNew = end.getTime() > latest;
    latest = Math.max(latest, end.getTime());
    return isNew;
  });
}

/** What is left of some clips without the time that some spans cover. Both are in order, and no span touches another. */
export function cutOut(clips: Ranges, spans: readonly Spanning[]): SearchSourceRange[] {
  const parts = clips.flatMap((clip) => {
    const { start, end, clipStart = start } = clip;
    const covering = spans.slice(
      countWhile(spans, (span) => span.end < start),
      countWhile(spans, (span) => span.start <= end),
    );
    // The ends of a range belong to it.
    const starts = [start, ...covering.map((span) => new Date(span.end.getTime() + 1))];
    const ends = [...covering.map((span) => new Date(span.start.getTime() - 1)), end];
    return starts.flatMap((from, index) => {
      const to = ends[index] ?? end;
      return from < to ? { ...clip, start: from, end: to, clipStart } : [];
    });
  });
  return parts.toSorted((one, other) => +one.start - +other.start || +one.end - +other.end); // clips may overlap
}
