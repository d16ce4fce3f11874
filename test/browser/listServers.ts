import * as KZWEB2 from '../../www/scripts/api-v2';
import ServiceActions from '../../www/scripts/ovra.app.bundle/actions/ServiceActions';
import { addService } from './addService';

/** Makes recorders known for the running test, with the ids 0, 1 and so on, of a web service that is never asked. */
export function listServers(count: number): KZWEB2.Server[] {
  const service = addService('https://gate.example');
  const servers = Array.from(
    { length: count },
    (_, id) => new KZWEB2.Server(service, `Recorder ${id}`, `${id}`),
  );
  ServiceActions.fetchServersSuccess(service, servers);
  return servers;
}
