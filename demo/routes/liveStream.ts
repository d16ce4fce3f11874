/*
 * Settles who is asking, whether they may watch, and which camera and kind of pictures they want
 * before a socket is opened, so a refusal can still be thrown from the route itself. The reply
 * then carries a stream callback, which opens the socket and passes on a feed starter. That
 * starter takes an outlet and returns the feed that fills it, from a clip or from drawn pictures.
 */
import { cameraFormats } from '../../www/scripts/api-v2/head/mediaTypes';
import { watchPictures } from '../cameraPictures';
import { findSendingCamera } from '../findCamera';
import type { DemoReply, DemoRequest } from '../http';
import { notPermitted } from '../Refusal';
import { mayWatch } from '../rights';
import type { Site } from '../Site';
import type { Camera } from '../site/records';
import { ClipFeed } from '../streams/ClipFeed';
import type { Feed, Outlet } from '../streams/Feed';
import { h264Message, jpegMessage } from '../streams/messages';
import { type Visitor, visitorOf } from '../visitors';
import { wantedSize } from '../wantedSize';

/** The live video of a camera on a WebSocket, until the client leaves or its session ends. */
export function streamLive(site: Site, request: DemoRequest): DemoReply {
  const visitor = visitorOf(site, request);
  if (!mayWatch(visitor.group)) throw notPermitted();
  const camera = findSendingCamera(visitor, request.data);
  const startFeed = chooseFeed(visitor, camera, request.data);
  return {
    stream: (response) =>
      site.streams.open(
        response,
        { recorder: visitor.recorder, camera, s: visitor.s },
        startFeed,
        (socket) => {
          // The two ends are tied both ways: the session closes the socket when it ends, and a
          // socket that closes first withdraws that callback.
          const letGo = site.sessions.keep(visitor.s, () => socket.close());
          socket.onClose(letGo);
        },
      ),
  };
}

function chooseFeed(visitor: Visitor, camera: Camera, data: URLSearchParams): (outlet: Outlet) => Feed {
  const { clip, h264Traits = [] } = camera;
  // Without a clip, a request for H.264 falls through to JPEG pictures.
  if (clip && data.get('format') === cameraFormats.h264)
    return (outlet) =>
      new ClipFeed(clip, h264Traits, {
        isReady: () => outlet.isReady(),
        sendFrame: (frame, time) => outlet.send(h264Message(frame, time)),
      });
  const size = wantedSize(data, camera);
  return (outlet) => ({
    stop: watchPictures(camera, visitor.recorder, size, (frame) => {
      // A picture that finds the outlet not ready is dropped, not kept for later.
      if (outlet.isReady()) outlet.send(jpegMessage(frame));
    }),
  });
}
