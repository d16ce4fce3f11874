import type * as KZWEB2 from '../../../api-v2';

/** Where a sensor belongs: the names of its web service, its recorder and its device. */
export const placeOf = ({ device }: KZWEB2.SecurityIntegrationsDeviceSensor): readonly string[] => [
  device.server.service.name,
  device.server.name,
  device.name,
];
