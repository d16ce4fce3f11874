import type * as KZWEB2 from '../../api-v2';
import { getRecorders } from '../../api-v2/server/listedRecorders';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import type { StoreModel } from '../libs/appFlux';
import { genServerKey, getServerKey } from '../types/StoreUtils';
import { refileServers } from './refile';
import ServerStore from './ServerStore';
import ServiceStore from './ServiceStore';

/** No web service has this key. */
const toAwaitedKey = (serial: string) => genServerKey({ slug: 'removed' }, serial);

/**
 * Has a store find again what it keeps when a web service is removed. Whoever enters that once more gives it another key: so this
 * waits under the serial number of its recorder, until that is in use behind any web service.
 */
export function awaitRecorders<State extends object>(store: StoreModel<State>): void {
  const move = (keys: ReadonlyMap<string, string>) =>
    store.setState(refileServers(store.state, (serverKey) => keys.get(serverKey)));
  const takeBack = () => {
    store.waitFor(ServerStore);
    const returned = ServerStore.getEnabledServers().flatMap((server) =>
      getRecorders([server]).map(({ serial }) => [toAwaitedKey(serial), getServerKey(server)] as const),
    );
    move(new Map(returned));
  };
  store.bindAction(ServiceActions.awaitRecorders, (keys) => {
    move(keys);
    takeBack(); // they may have entered it anew already
  });
  store.bindAction(ServiceActions.fetchServersSuccess, takeBack);
  store.bindAction(ServerActions.enableServer, takeBack);
}

/** The keys under which that waits, by those of the recorders. Nobody knows these any more once the web service is removed. */
export function listAwaitedKeys(service: KZWEB2.Service): ReadonlyMap<string, string> {
  const known = ServiceStore.getKnownRecorders(service); // all that earlier versions have kept
  const serials = new Map([
    ...known.map(({ id, serial }) => [genServerKey(service, id), serial] as const),
    ...ServerStore.getListedSerials(service),
  ]);
  const all = [...serials.values()];
  const isTheOne = (serial: string) => all.filter((each) => each === serial).length === 1;
  return new Map(
    [...serials].flatMap(([key, serial]) => (isTheOne(serial) ? [[key, toAwaitedKey(serial)]] : [])),
  );
}
