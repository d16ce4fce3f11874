import * as KZWEB2 from '../../www/scripts/api-v2';
import { startDemo } from './demo';

/** A demo web service for the running test, with two recorders that a user is logged in to. */
export async function startRecorders() {
  const demo = await startDemo();
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  const gate = new KZWEB2.Server(service, 'North Gate', '1', true, '0x1f');
  const warehouse = new KZWEB2.Server(service, 'Warehouse', '2', true, '0xc');
  return { demo, service, gate, warehouse };
}
