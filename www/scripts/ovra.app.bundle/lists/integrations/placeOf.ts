import type * as KZWEB2 from '../../../api-v2';
import { follow } from '../../stores/aggregators/follow';

/** Where a sensor belongs: the names of its web service, its recorder and its device. */
export const placeOf = ({ device }: KZWEB2.SecurityIntegrationsDeviceSensor): readonly string[] => [
  follow(device.server.service).name,
  follow(device.server).name,
  follow(device).name,
];
