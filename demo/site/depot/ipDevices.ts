import { videoStandards } from '../../../www/scripts/api-v2/head/deviceTypes';
import type { Recorder } from '../records';
import { cameraIds } from './cameras';

/** It stands in the address of a camera, where clients with the right to look after devices find it. */
export const STREAM_PASSWORD = 'ebb-lantern';

/** The old cameras hang on the recorder's own inputs, and one is a bare stream that wants its password. */
export const ipDevices: Recorder['ipDevices'] = {
  [cameraIds.corridor]: {
    type: 'Capture Card',
    host: '',
    port: 0,
    user: '',
    connectionProtocol: 0,
    videoStandard: videoStandards.ntsc,
  },
  [cameraIds.roofStair]: {
    type: 'RTSP',
    host: `rtsp://depot:${STREAM_PASSWORD}@10.20.0.140:554/stair`,
    port: 0,
    user: '',
    connectionProtocol: 0,
  },
};
