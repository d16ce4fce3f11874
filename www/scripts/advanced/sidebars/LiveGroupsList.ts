/*
 * Shows the groups in `state.groups` as rows of a tree, with the cameras that can be found for
 * their items as children. LiveSection decides when to draw and mark; `listRows` and `#listMarks`
 * supply what it asks for. A press on a member publishes a message that names the group, and
 * `panelAttachedGroupItem` later tells which panel holds which camera for which group. `#members`
 * keeps that link, so that the marks can tell a camera shown for its group from one shown by
 * itself.
 */
import { groupIconTypes, groupItemTypes } from '../../api-v2/head/itemTypes';
import { Camera } from '../../api-v2/video/Camera';
import type { Group } from '../../api-v2/video/Group';
import { publish, subscribe } from '../core/bus';
import type { NodeConfig } from '../core/elements';
import type { PanelIndex } from '../core/messages';
import { ownId } from '../core/ownId';
import { _ } from '../core/texts';
import { sidebar } from '../core/types';
import { cameraRow } from '../items/cameraRow';
import { findGroupCamera } from '../items/findGroupCamera';
import { followVideo } from '../items/hasVideo';
import { keyOf } from '../items/keyOf';
import { listShown } from '../items/listShown';
import { notePlace } from '../items/namesakes';
import { showThumbnails } from '../items/showThumbnails';
import { watchLive } from '../items/watchLive';
import type { GlyphName } from '../kit/glyph';
import type { TreeRow } from '../kit/tree/TreeRow';
import { state } from '../state/state';
import { groupKeyOf } from '../systems/groupKeyOf';
import { byName } from '../systems/order';
import { explainList } from './explainList';
import { LiveSection } from './LiveSection';

/**
 * An icon without an entry here gives undefined, and its row then names no picture.
 */
const pictures: Partial<Record<number, GlyphName>> = {
  [groupIconTypes.factory]: 'business',
  [groupIconTypes.court]: 'courthouse',
  [groupIconTypes.house]: 'home',
  [groupIconTypes.skyscraper]: 'city',
  [groupIconTypes.station]: 'train',
  [groupIconTypes.office]: 'briefcase',
};

/** The groups of the loaded systems with their cameras, in the left column. One that is chosen fills the panels. */
export class LiveGroupsList {
  /** The panels whose camera has come as a member of a group: it is marked there alone. */
  readonly #members = new Map<PanelIndex, { readonly camera: Camera; readonly group: Group }>();

  constructor({ node }: NodeConfig) {
    const section = new LiveSection({
      node,
      section: sidebar.groups,
      label: _('Groups'),
      redrawOn: [
        'serverGroupsLoaded',
        'serverLoaded',
        'serverLoggedOut',
        'serverCamerasUpdated',
        'multipleServersLoaded',
      ],
      listRows,
      listMarks: () => this.#listMarks(),
      explain: explainList('groups', {
        failed: _('The groups could not be loaded.'),
        none: _('No available groups'),
      }),
    });
    showThumbnails(section.tree);
    followVideo(() => section.redraw());
    const isLive = watchLive();
    // A camera that comes as a member of a group is told of once more, with the group.
    subscribe('panelAttachedItem', (panel) => isLive() && this.#members.delete(panel));
    // LiveSection marks again after `panelAttachedItem` but doesn't listen to this message, so the
    // marks are asked for here. The plain message deletes the panel's entry, so this one has to
    // come after it, or the group would be forgotten.
    subscribe('panelAttachedGroupItem', (panel, camera, _previous, group) => {
      this.#members.set(panel, { camera, group });
      section.markAgain();
    });
  }

  /**
   * An entry of `#members` counts only while its panel still shows the very same Camera object;
   * one left over from earlier is passed over. A camera shown by itself gives its plain key, which
   * every row of that camera carries, so it is marked in each group that has it.
   */
  #listMarks(): string[] {
    return listShown().flatMap(({ panel, item }) => {
      if (!(item instanceof Camera)) return [];
      const member = this.#members.get(panel);
      const key = keyOf(item.sourceCamera);
      return member?.camera === item ? markIn(member.group, key) : key;
    });
  }
}

/** Stays the same through log-ins. */
const markIn = ({ id }: Group, camera: string): string => `${ownId(id)} ${camera}`;

/**
 * Sorting makes a copy, so `state.groups` keeps its order. Groups without an item of the camera
 * type get no row, but `drawGroup` still receives the whole sorted list.
 */
function listRows(): TreeRow<Camera>[] {
  const groups = state.groups.toSorted(byName);
  return groups
    .filter(({ items }) => items.some(({ type }) => type === groupItemTypes.camera))
    .map((group) => drawGroup(group, groups));
}

function drawGroup(group: Group, groups: readonly Group[]): TreeRow<Camera> {
  const { id, name, description, icon, items } = group;
  return {
    key: groupKeyOf(group),
    name,
    note: notePlace(group, groups),
    description,
    picture: pictures[icon],
    id: `group-${id}`,
    look: 'GroupsList',
    cargo: { kind: 'group', group },
    children: items.flatMap((item) => {
      // An item whose camera isn't found is left out, so a group may have fewer children than
      // items.
      const camera = findGroupCamera(item);
      if (!camera) return [];
      const row = cameraRow(camera);
      // The zoomed panel is looked up at the press, not at the drawing. It is compared with
      // undefined because panel 0 is a valid one.
      const onOpen = () => {
        const { zoomedPanel } = state.currentPanelItems;
        if (zoomedPanel === undefined) publish('attachGroupsPanels', groups, group, item);
        else publish('attachGroupItemPanel', zoomedPanel, camera, group);
      };
      // The spread comes first, so that the fields below it replace those of the plain camera row.
      return {
        ...row,
        id: `groupItem_${item.serverId}_${item.id}`,
        look: `${row.look} groupItem`,
        marks: [row.key, markIn(group, row.key)],
        onOpen,
      };
    }),
  };
}
