import type { Source } from '@brinmoor/renderer';
import { uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import type { MetadataItem } from '../../libs/search/Metadata';
import { LivePlayerSources } from '../../libs/video/LivePlayerSources';
import { getMainStreams } from '../../libs/video/mainStreams';
import { cutOut, getCloudSearchRanges, SearchPlayerSources } from '../../libs/video/SearchPlayerSources';
import { type Camera, recorderCameraOf, toCamera } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import CameraStore from '../CameraStore';
import PanelStore from '../PanelStore';
import SearchStore from '../SearchStore';
import ServiceStore from '../ServiceStore';
import { follow, followAnswers } from './follow';
import { isLegacySearch } from './isLegacySearch';
import { getSubstitutes } from './substitutes';

const { jpeg, transcodedJpeg, h264 } = KZWEB2.cameraFormats;

/** Whether the web view can play H.264 as it comes. iPhones have the second one alone. */
const hasMediaSource = () => 'MediaSource' in window || 'ManagedMediaSource' in window;

const supports = (camera: Camera, feature: string): boolean => {
  const source = recorderCameraOf(camera);
  return source !== undefined && ServiceStore.apiMethodSupported(source.server.service, feature);
};

/**
 * All that decides about the recorded candidates of a panel beside what was found, in one text: a search may have found many
 * thousand spans, which nobody compares.
 */
export function getRecordingKey(camera: Camera, quality: number): string {
  const source = recorderCameraOf(camera);
  const values = [
    camera.key,
    quality,
    camera.frameRate(),
    source && follow(source.server.service).url(),
    source && followAnswers(source.server).sessionId,
    source?.resolution?.width,
    source?.resolution?.height,
    source?.formats,
    SearchStore.getNvrSearchId(),
    isLegacySearch(camera),
  ];
  return values.join(' ');
}

/** The live streams of a camera, and those of its further streams, whichever way it has come to its panel. */
export function getLiveSources(camera: Camera, quality: number): Source[] {
  const hasSockets = supports(camera, 'KZWEB2.VideoStream-mutable-websockets');
  const hasH264 = hasMediaSource() && supports(camera, 'KZWEB2.VideoStream-websockets');

  const collect = (stream: Camera): Source[] => {
    const source = recorderCameraOf(stream);
    const own: (Source | false)[] = [];
    if (source) {
      follow(source.server.service); // its address
      followAnswers(source.server); // and the session there
      const streamId = PanelStore.getStreamIdPrefix() + stream.key;
      const offers = (format: string) => source.formats.includes(format);
      own.push(
        offers(jpeg) && LivePlayerSources.httpPollingJPEG(source, streamId),
        offers(transcodedJpeg) && LivePlayerSources.httpPollingTranscodedJPEG(source, streamId, quality),
        offers(jpeg) && hasSockets && LivePlayerSources.websocketJPEG(source, streamId),
        offers(transcodedJpeg) &&
          hasSockets &&
          LivePlayerSources.websocketTranscodedJPEG(source, streamId, quality),
        offers(h264) && hasH264 && LivePlayerSources.websocketH264(source, streamId),
      );
    }
    return [...own.filter((candidate) => candidate !== false), ...stream.children.flatMap(collect)];
  };
  return uniqBy([camera, ...getFurtherStreams(camera)].flatMap(collect), ({ src }) => src);
}

/** Of a view's camera, for example, only the id is known. A further stream and a digital-PTZ view stand for themselves. */
function getFurtherStreams(camera: Camera): Camera[] {
  const source = recorderCameraOf(camera);
  if (!source) return [];
  const main = getMainStreams(CameraStore.getSourceCameras(source.server)).get(`${source.parentId}`);
  if (`${main?.id}` !== `${source.id}`) return [];
  return CameraStore.getSiblingStreams(source)
    .filter(({ disabled }) => !disabled)
    .map(toCamera);
}

/**
 * What was recorded of a camera, and of its copies in the cloud. Each place is offered with what can be played from there,
 * so that none hides what only another has.
 */
export function getRecordedSources(panelCamera: Camera, quality: number, item: MetadataItem): Source[] {
  const isLegacy = isLegacySearch(panelCamera);
  const searchId = SearchStore.getNvrSearchId() ?? '';
  const target = SearchStore.getArchiveTarget();

  const collectOwn = (camera: Camera): (Source | false)[] => {
    if (camera.sourceType === CameraSourceTypes.cloudArchive) {
      const { address } = target?.config.search ?? {};
      const clips = getCloudSearchRanges(item);
      return address && clips.length > 0
        ? [SearchPlayerSources.cloudDriveMP4(camera.source, address, clips)]
        : [];
    }
    const source = recorderCameraOf(camera);
    const ranges = item.getPlayableSpans(camera);
    if (!source || ranges.length === 0) return [];
    const { httpPollingJPEG, httpPollingTranscodedJPEG } = SearchPlayerSources;
    const { legacyHTTPPollingJPEG, legacyHTTPPollingTranscodedJPEG } = SearchPlayerSources;
    const native = isLegacy ? legacyHTTPPollingJPEG : httpPollingJPEG;
    const transcoded = isLegacy ? legacyHTTPPollingTranscodedJPEG : httpPollingTranscodedJPEG;
    return [
      source.formats.includes(jpeg) && native(source, searchId, ranges),
      source.formats.includes(transcodedJpeg) && transcoded(source, searchId, ranges, quality),
    ];
  };
  const collect = (camera: Camera): Source[] => [
    ...collectOwn(camera).filter((candidate) => candidate !== false),
    // Copies on two clouds have the same key, and only one of the clouds was searched.
    ...uniqBy(camera.children, ({ key }) => key).flatMap(collect),
  ];
  const recorded = item.getPlayableSpans(panelCamera);
  const substitutes = getSubstitutes(panelCamera, item)
    .flatMap(collect)
    .map((source) => ({ ...source, ranges: cutOut(source.ranges ?? [], recorded) }));
  return [...collect(panelCamera), ...substitutes.filter(({ ranges }) => ranges.length > 0)];
}
