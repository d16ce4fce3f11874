/*
 * Describes the views and tours of all recorders that a visitor is logged in to and may see views
 * on. Folders of the different recorders are merged into one tree, and each view or tour refers to
 * its folder by the id it has there. Views are described in an older and a newer form, laid over
 * each other in one object.
 */
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { type Folder, FolderTree } from '../folders';
import { type RouteTable, succeed } from '../http';
import { mapIdOf } from '../mapIdOf';
import { mayLive, maySearch } from '../rights';
import type { Site } from '../Site';
import { type DigitalPanel, isDigital, type Layout, type Panel, type View } from '../site/arrangements';
import { type Visitor, visitorsOf } from '../visitors';

/** What clients arrange cameras in: views, and tours that lead through them. */
export const viewRoutes = (site: Site): RouteTable => ({
  getViewList: (request) => {
    const visitors = visitorsOf(site, request).filter(mayViewViews);
    const tree = new FolderTree(
      visitors.flatMap(({ recorder }) => recorder.views.map(({ folder }) => folder)),
    );
    // The newer description is spread last, so its audioInput, with the recorder's id as server,
    // replaces the older one. Before 8.2 the spread is of false and adds nothing, so the older one
    // stays. The order starts again from 0 for each recorder.
    return succeed({
      Folders: describeViewFolder(tree.root),
      Views: visitors.flatMap((visitor) =>
        visitor.recorder.views.map((view, order) => ({
          name: view.name,
          folder: tree.idOf(view.folder),
          layout: view.layout.slots.length,
          layout_info: describeLayout(view.layout),
          order,
          description: view.description ?? '',
          ...describeOlderView(view, visitor),
          ...(!site.isBefore('8.2') && describeView(view, visitor)),
        })),
      ),
    });
  },

  tours: (request) => {
    const visitors = visitorsOf(site, request).filter(mayViewViews);
    const tours = visitors.flatMap(({ recorder }) => recorder.tours);
    // The tree must know the folders of all tours before ids are asked of it below.
    const tree = new FolderTree(tours.map(({ folder }) => folder));
    return succeed({
      folders: tree.root,
      tours: tours.map(({ name, description, folder, steps }) => ({
        name,
        description,
        folder_id: tree.idOf(folder),
        views: steps.map(({ view, seconds }, index) => ({ index, dwell: seconds, view })),
      })),
    });
  },
});

/**
 * Either right is enough, as views can be opened for live pictures as well as for searching.
 */
const mayViewViews = ({ group }: Visitor) => mayLive(group, 'views') || maySearch(group, 'views');

/** Folders of views are named by their keys, those of tours by a member. */
const describeViewFolder = ({ id, folders }: Folder): object => ({
  id,
  folders: folders.length
    ? Object.fromEntries(folders.map((folder) => [folder.name, describeViewFolder(folder)]))
    : null,
});

const describeLayout = ({ name, columns, rows, widescreen, slots }: Layout) => ({
  name,
  width: columns,
  height: rows,
  length: slots.length,
  widescreen,
  slots,
});

/**
 * Camera ids go out as text. A plain camera still carries the digital PTZ type, as null, so both
 * kinds have the same shape.
 */
const describeCamera = (panel: number | DigitalPanel) =>
  isDigital(panel)
    ? { camera: `${panel.camera}`, digitalPtzType: panel.digitalPtz }
    : { camera: `${panel}`, digitalPtzType: null };

function describeView({ id, panels, microphone }: View, { recorder, s }: Visitor) {
  const server = recorder.id;
  const describePanel = (panel: Panel, slot: number): object[] => {
    // An empty panel gives no item, but the slot still counts it: panels 5, null, 7 become items
    // in slots 0 and 2.
    if (panel === null) return [];
    // Null is already ruled out, so the test for an object is enough before asking for a map.
    // Digital panels are objects too and go on to the camera branch.
    if (typeof panel === 'object' && 'map' in panel) {
      return [
        { id: mapIdOf(s, panel.map), type: ViewSlotItemTypes.group, server, slot, digitalPtzType: null },
      ];
    }
    const { camera: id, digitalPtzType } = describeCamera(panel);
    return [{ id, type: ViewSlotItemTypes.camera, server, slot, digitalPtzType }];
  };
  return {
    id,
    items: panels.flatMap(describePanel),
    audioInput: microphone === undefined ? null : { id: `${microphone}`, server },
  };
}

/** Before 8.2, panels held only cameras, and the microphone's recorder was told by its session, in decimal. Older clients still read these. */
function describeOlderView({ panels, microphone }: View, { recorder, s }: Visitor) {
  // Unlike the items of the newer form, this list has one entry for each panel, with null for
  // empty ones and maps, as the position alone tells the slot. Number reads a hexadecimal session
  // such as 0x99, which goes out as 153.
  return {
    cameras: panels.map((panel) =>
      typeof panel === 'number' || isDigital(panel)
        ? { server: recorder.id, ...describeCamera(panel) }
        : null,
    ),
    audioInput: microphone === undefined ? null : { id: `${microphone}`, server: `${Number(s)}` },
  };
}
