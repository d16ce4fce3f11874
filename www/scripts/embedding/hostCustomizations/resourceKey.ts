import { addressOf, type Service } from './Viewer';

let service: Service | undefined;

/**
 * A web service that has restarted has another key, and refuses whoever names the old one.
 * @param proceed is called once there is an answer
 */
export function renewKey(proceed = () => {}): void {
  const { KZWEB2, kzweb } = window;
  service ??= KZWEB2 && new KZWEB2.Service(new URL(addressOf(''), location.href).href);
  service?.getResourceKey((_status, key) => {
    if (key) kzweb.key = key;
    proceed();
  });
}
