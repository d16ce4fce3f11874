import { Camera } from '../../../api-v2/video/Camera';
import { mode } from '../../core/types';
import { presetsOf } from '../../items/presets';
import type { MenuEntries } from '../../kit/menu/entries';
import { getLoadedSystems } from '../../state/queries';
import { state } from '../../state/state';
import { askForTime } from '../../systems/systemClocks';
import { buildMenu } from './buildMenu';
import type { MenuFacts, SearchMarks } from './MenuFacts';

/** What only messages have told. The search itself tells its length. */
type Heard = { readonly isMapZoomed: boolean; readonly marks: Omit<SearchMarks, 'span'> };

/** The menu of a panel, as the panel is now. */
export function menuOf(
  panel: number,
  heard: Heard,
  highlight: (panels: readonly number[]) => void,
): MenuEntries {
  const facts = describe(panel, heard);
  // The last minutes end by the clocks of these systems: they tell while the user is still choosing.
  if (facts.mode === mode.live) for (const item of facts.items) if (item instanceof Camera) askForTime(item);
  return buildMenu(facts, highlight);
}

function describe(panel: number, { isMapZoomed, marks }: Heard): MenuFacts {
  const { audioInput, currentPanelItems, exportMarks, modes, search, searched } = state;
  const { items, zoomedPanel } = currentPanelItems;
  const shown = items[panel];
  const item = shown === -1 ? undefined : shown;
  const systems = getLoadedSystems();
  return {
    panel,
    item,
    mode: modes.main,
    searchMode: modes.search,
    items,
    isZoomed: zoomedPanel !== undefined,
    isMapZoomed,
    isSearched: searched !== undefined,
    played: search,
    marks: { ...marks, span: searched ? +searched.end - +searched.start : 0 },
    exportMarks,
    servers: systems.map(({ server }) => server),
    hasSound: systems.some(({ audio }) => audio.length > 0),
    audioInput,
    presets: (item instanceof Camera && presetsOf(item)) || [],
  };
}
