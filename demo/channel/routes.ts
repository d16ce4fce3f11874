/*
 * Answers requests for the broker's ports, and for the camera states, on-screen texts and
 * associations. Several topics of the channel ask these same routes, so a change to an answer here
 * also changes what subscribers are told.
 */
import { watch } from '../conditions';
import { type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import { describeAssociation } from '../routes/cameraSettings';
import type { Site } from '../Site';
import { defaultOsd } from '../site/cameraSettings';
import { readerOf } from '../storing';
import { visibleCameras, visitorOf } from '../visitors';

/** Where the subscription channel is, and what clients without one ask for instead. */
export const channelRoutes = (site: Site): RouteTable => ({
  brokerConfig: async () => {
    // A site of 9.5 gets the port numbers, one of 9.6 or later the refusal.
    if (!site.isBefore('9.6')) throw new Refusal('There is no broker.');
    const { ws: port, wss: sslPort } = await site.configuration.ports.numbers();
    return succeed({ port, sslPort });
  },

  legacyWebsocketStatus: async (request) => {
    const { cameras } = await watch(visitorOf(site, request));
    // The entries become a list of `{ id, status }`, the form from which the topics `motion` and
    // `loss` read.
    return succeed({ camera: [...cameras].map(([id, status]) => ({ id, status })) });
  },

  legacyWebsocketCamerasOsd: (request) =>
    succeed({
      camera: visibleCameras(readerOf(visitorOf(site, request))).map(({ id, osd = defaultOsd }) => ({
        cameraId: `${id}`,
        osdInfo: osd,
      })),
    }),

  associations: (request) =>
    succeed({
      associations: visibleCameras(visitorOf(site, request)).flatMap((camera) => {
        // A camera without an association adds an empty list, which `flatMap` drops.
        const association = describeAssociation(camera);
        return association ? [{ cameraId: `${camera.id}`, ...association }] : [];
      }),
    }),
});
