/*
 * Describes the ways to fetch a camera's live picture as sources for the renderer. Each method
 * chooses a format, key and quality, and `build` joins them with the session and the camera's
 * stream details. The key decides between an HTTP and a socket address, the format decides the
 * media type.
 */
import type { Source } from '@brinmoor/renderer';
import * as KZWEB2 from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import { toSocketAddress } from '../../../api-v2/request/mediaAddress';

const { jpeg, transcodedJpeg, h264 } = KZWEB2.cameraFormats;

/** The quality of what isn't coded anew. */
const NATIVE_QUALITY = 10;

/**
 * Stands for a frame rate that isn't known; `describeStream` reports 1 in its place.
 */
const UNKNOWN_RATE = -1;

/** What a recorder tells of a camera's stream. */
export const describeStream = ({
  frameRate,
  resolution,
}: KZWEB2.Camera): Pick<Source, 'fps' | 'width' | 'height'> => ({
  fps: frameRate === UNKNOWN_RATE ? 1 : frameRate,
  ...(resolution && { width: resolution.width, height: resolution.height }),
});

/**
 * Further fields must come as finished `name=value` pairs, since they are joined to the query as
 * they are.
 */
function build(
  camera: KZWEB2.Camera,
  streamId: string,
  format: string,
  candidate: Pick<Source, 'key' | 'quality'>,
  fields: readonly string[] = [],
): Source<KZWEB2.Camera> {
  const { server, id } = camera;
  const query = [
    `stream=${encodeURIComponent(streamId)}`,
    `s=${server.sessionId}`,
    `camera=${id}`,
    `format=${format}`,
    ...fields,
  ].join('&');
  // The session id is written into the address now, so a source that was built earlier keeps the
  // id of that time.
  const address = `${server.service.url()}${urls.video}?${query}`;
  return {
    ...describeStream(camera),
    ...candidate,
    type: format === h264 ? 'video/x-kzws-H264' : 'video/x-kzws-JPEG',
    src: candidate.key.startsWith('websocket') ? toSocketAddress(address) : address,
    userdata: camera,
  };
}

/** The ways in which a web service sends a camera's live picture. */
export const LivePlayerSources = {
  httpPollingJPEG: (camera: KZWEB2.Camera, streamId: string): Source<KZWEB2.Camera> =>
    build(camera, streamId, jpeg, { key: 'http-polling-jpeg', quality: NATIVE_QUALITY }),

  // The quality goes two ways: to the renderer with the source, and to the recorder as `q`.
  httpPollingTranscodedJPEG: (
    camera: KZWEB2.Camera,
    streamId: string,
    quality: number,
  ): Source<KZWEB2.Camera> =>
    build(camera, streamId, transcodedJpeg, { key: 'http-polling-transcoded-jpeg', quality }, [
      `q=${quality}`,
    ]),

  websocketJPEG: (camera: KZWEB2.Camera, streamId: string): Source<KZWEB2.Camera> =>
    build(camera, streamId, jpeg, { key: 'websocket-jpeg', quality: NATIVE_QUALITY }),

  /** A socket is asked for the whole picture once, where polling asks for the size that is shown. */
  websocketTranscodedJPEG: (
    camera: KZWEB2.Camera,
    streamId: string,
    quality: number,
  ): Source<KZWEB2.Camera> => {
    const { resolution } = camera;
    // Without a known resolution both fields are left out; with 1920 by 1080 they are `w=1920` and
    // `h=1080`.
    const size = resolution ? [`w=${resolution.width}`, `h=${resolution.height}`] : [];
    return build(camera, streamId, transcodedJpeg, { key: 'websocket-transcoded-jpeg', quality }, [
      `q=${quality}`,
      ...size,
    ]);
  },

  websocketH264: (camera: KZWEB2.Camera, streamId: string): Source<KZWEB2.Camera> =>
    build(camera, streamId, h264, { key: 'websocket-h264', quality: NATIVE_QUALITY }),
};
