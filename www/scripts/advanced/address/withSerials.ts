import { getSystem } from '../state/queries';
import type { Screen } from './Screen';

/** Adds the serial numbers of the systems that a screen names. What an address has told of one stays while the web service doesn't. */
export function withSerials(screen: Screen): Screen {
  if (screen.mode === 'configuration') return screen;
  const others =
    screen.mode === 'live'
      ? [screen.audioInput?.systemId, ...(screen.view?.systemIds ?? [])]
      : screen.audioInputs.map(({ systemId }) => systemId);
  const ids = new Set([...screen.items.map(({ systemId }) => systemId), ...others]);
  const systems = [...ids].flatMap((id = '') => {
    const serial = getSystem(id)?.server.detailInfo?.serialNo;
    return serial ? { id, serial } : (screen.systems?.find((system) => system.id === id) ?? []);
  });
  return { ...screen, systems };
}
