import { findNewIds, getRecorders } from '../../api-v2/server/listedRecorders';
import { getServersList } from '../state/queries';
import type { LiveScreen, SearchScreen } from './Screen';

/**
 * Names the systems of a screen by the ids under which they are listed now. A web service that has taken the place of another may have
 * numbered them anew, and an address would open the cameras of others.
 */
export function followNumbers<Named extends LiveScreen | SearchScreen>(screen: Named): Named {
  const { systems = [], disconnected = [] } = screen;
  const ids = findNewIds(systems, getRecorders(getServersList()));
  const idOf = (id: string) => ids.get(id) ?? id;
  const refer = <Reference extends { systemId: string }>(reference: Reference): Reference => ({
    ...reference,
    systemId: idOf(reference.systemId),
  });
  const common = {
    items: screen.items.map(refer),
    systems: systems.map(({ id, serial }) => ({ id: idOf(id), serial })),
    disconnected: disconnected.map(idOf),
  };
  if (screen.mode === 'search') {
    const { audioInputs, videoExport } = screen;
    return {
      ...screen,
      ...common,
      audioInputs: audioInputs.map(refer),
      videoExport: videoExport && refer(videoExport),
    };
  }
  const { audioInput, view } = screen;
  return {
    ...screen,
    ...common,
    audioInput: audioInput && refer(audioInput),
    view: view && { ...view, systemIds: view.systemIds.map(idOf) },
  };
}
