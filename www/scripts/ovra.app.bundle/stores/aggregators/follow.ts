import * as KZWEB2 from '../../../api-v2';
import type { StoreHandle } from '../../libs/appFlux';
import APIFetchStore from '../APIFetchStore';
import ApplicationStore from '../ApplicationStore';
import SecurityIntegrationsStore from '../SecurityIntegrationsStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import SoftTriggerStore from '../SoftTriggerStore';

/** What stays the same object while its members change. */
type LiveObject =
  | KZWEB2.Service
  | KZWEB2.Server
  | KZWEB2.Trigger
  | KZWEB2.SecurityIntegrationsDevice
  | KZWEB2.SecurityIntegrationsDeviceSensor;

/**
 * Gives a live object back, and reads the stores that announce its changes. So whatever is selected from its members with
 * `useStores` stays true: `follow(sensor).name`.
 */
export function follow<Item extends LiveObject>(item: Item): Item {
  for (const store of findStores(item)) store.getState();
  return item;
}

/** The same for what a recorder tells itself, which may change with each of its answers: its session and its time zone. */
export function followAnswers(server: KZWEB2.Server): KZWEB2.Server {
  APIFetchStore.getAPIFetchStates(server);
  return follow(server);
}

function findStores(item: LiveObject): readonly StoreHandle<unknown>[] {
  if (item instanceof KZWEB2.Service) return [ServiceStore, ApplicationStore]; // the second for its log-in, which ends with a pause
  if (item instanceof KZWEB2.Server) return [ServerStore];
  if (item instanceof KZWEB2.Trigger) return [SoftTriggerStore];
  return [SecurityIntegrationsStore];
}
