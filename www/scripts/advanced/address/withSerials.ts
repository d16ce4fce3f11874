import { getServersList, getSystem } from '../state/queries';
import type { Screen } from './Screen';

/**
 * Adds the serial numbers of the systems that a screen names. That of one stays as long as the address has the same items of it: by now,
 * another system may have its id, and only the user decides to see that one.
 *
 * @param before what the address has had until now
 */
export function withSerials(screen: Screen, before = screen): Screen {
  if (screen.mode === 'configuration') return screen;
  const others =
    screen.mode === 'live'
      ? [screen.audioInput?.systemId, ...(screen.view?.systemIds ?? [])]
      : screen.audioInputs.map(({ systemId }) => systemId);
  const ids = new Set([...screen.items.map(({ systemId }) => systemId), ...others]);
  const known = [...(before.systems ?? []), ...(screen.systems ?? [])];
  const systems = [...ids].flatMap((id = '') => {
    const kept = known.find((system) => system.id === id)?.serial;
    const listed = getSystem(id)?.server.detailInfo?.serialNo;
    const serial = nameItems(screen, id) === nameItems(before, id) ? kept || listed : listed || kept;
    return serial && !isShared(serial) ? { id, serial } : [];
  });
  return { ...screen, systems };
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
