import * as KZWEB2 from '../../../api-v2';
import { follow } from './follow';

type Placed = KZWEB2.SecurityIntegrationsDeviceSensor | { readonly server: KZWEB2.Server };

/** Where something belongs: the names of its web service and its recorder, and that of the device of a sensor. */
export const placeOf = (item: Placed): readonly string[] => {
  if (item instanceof KZWEB2.SecurityIntegrationsDeviceSensor)
    return [...placeOf(item.device), follow(item.device).name];
  return [follow(item.server.service).name, follow(item.server).name];
};
