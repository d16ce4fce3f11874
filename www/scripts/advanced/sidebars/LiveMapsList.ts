import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { publish } from '../core/bus';
import type { NodeConfig } from '../core/elements';
import { _ } from '../core/texts';
import { sidebar } from '../core/types';
import { contentsOf } from '../items/fill';
import { keyOf } from '../items/keyOf';
import { listShown } from '../items/listShown';
import { growMapTree, type MapBranch } from '../items/mapTree';
import type { TreeRow } from '../kit/tree/TreeRow';
import { state } from '../state/state';
import { explainList } from './explainList';
import { LiveSection } from './LiveSection';

/** The maps of the loaded systems, in the left column: each one below the map that it belongs to. */
export class LiveMapsList {
  constructor({ node }: NodeConfig) {
    new LiveSection({
      node,
      section: sidebar.maps,
      label: _('Maps'),
      opensToMarked: true,
      redrawOn: ['serverMapsLoaded', 'serverLoaded', 'serverLoggedOut', 'multipleServersLoaded'],
      listRows,
      listMarks: () => listShown().flatMap(({ item }) => (item instanceof RecorderMap ? keyOf(item) : [])),
      explain: explainList('maps', {
        failed: _('The maps could not be loaded.'),
        none: _('No available maps'),
      }),
    });
  }
}

const listRows = (): TreeRow<RecorderMap>[] => growMapTree().map(drawMap);

function drawMap({ map, children }: MapBranch): TreeRow<RecorderMap> {
  const key = keyOf(map);
  return {
    key,
    name: map.name,
    description: map.description,
    item: map,
    picture: 'map',
    id: `Map-${map.id}`,
    look: 'Map',
    marks: [key],
    cargo: { kind: 'map', map },
    onOpen: () => show(map),
    children: children.length > 0 ? children.map(drawMap) : undefined,
  };
}

/** Shows a map in the panel that fills the room, or else in the first one, with what is on it in the others. */
function show(map: RecorderMap): void {
  const { zoomedPanel, layout } = state.currentPanelItems;
  const items = zoomedPanel === undefined ? [map, ...contentsOf(map)].slice(0, layout.length) : [map];
  for (const [index, item] of items.entries()) publish('attachItemPanel', (zoomedPanel ?? 0) + index, item);
}
