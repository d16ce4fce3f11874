import { getServersList, getSystem } from '../state/queries';
import { progressOf } from '../systems/progress';
import type { Screen } from './Screen';

/**
 * Adds the serial numbers of the systems that a screen names, and which of them the user keeps disconnected. The number of one stays as
 * long as the address has the same items of it: by now, another system may have its id, and only the user decides to see that one.
 *
 * @param before what the address has had until now
 */
export function withSystems(screen: Screen, before = screen): Screen {
  if (screen.mode === 'configuration') return screen;
  const others =
    screen.mode === 'live'
      ? [screen.audioInput?.systemId, ...(screen.view?.systemIds ?? [])]
      : screen.audioInputs.map(({ systemId }) => systemId);
  const named = [...screen.items.map(({ systemId }) => systemId), ...others];
  const ids = [...new Set(named.flatMap((id) => id ?? []))];
  const known = [...(before.systems ?? []), ...(screen.systems ?? [])];
  const systems = ids.flatMap((id) => {
    const kept = known.find((system) => system.id === id)?.serial;
    const listed = getSystem(id)?.server.detailInfo?.serialNo;
    const serial = nameItems(screen, id) === nameItems(before, id) ? kept || listed : listed || kept;
    return serial && !isShared(serial) ? { id, serial } : [];
  });
  const left = [...(before.disconnected ?? []), ...(screen.disconnected ?? [])];
  const disconnected = ids.filter((id) => {
    const system = getSystem(id);
    return system ? progressOf(system) === 'idle' : left.includes(id); // it may be listed late
  });
  return { ...screen, systems, disconnected };
}

const nameItems = (screen: Screen, id: string): string =>
  screen.mode === 'configuration'
    ? ''
    : screen.items
        .flatMap(({ systemId, panel, itemId }) => (systemId === id ? `${panel} ${itemId}` : []))
        .join();

/** One that two systems tell would lead to the wrong one where the other isn't listed. */
const isShared = (serial: string): boolean =>
  getServersList().filter(({ detailInfo }) => detailInfo?.serialNo === serial).length > 1;
