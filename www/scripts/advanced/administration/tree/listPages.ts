/*
 * Turns the loaded systems and the user's rights into the nested rows of the configuration tree.
 * Each row comes from drawPage, which ties it to the page it opens; the other functions add
 * children and decide which rows are there at all. What lies below a system is worked out when its
 * children are asked for, from the devices and cameras it has at that moment. Nothing is kept
 * between calls, and the lists passed in are not reordered.
 */
import type { DeviceConfig, DeviceConfigCameraInfo } from '../../../api-v2/admin/DeviceConfig';
import type { Server } from '../../../api-v2/Server';
import type { Camera } from '../../../api-v2/video/Camera';
import type { SystemRecord } from '../../core/records';
import { _ } from '../../core/texts';
import type { GlyphName } from '../../kit/glyph';
import type { TreeRow } from '../../kit/tree/TreeRow';
import { byName } from '../../systems/order';
import { accessTo } from '../access';
import { keyOfPage, type Wanted } from '../PageStack';

/** What a row of the tree opens. */
export type PageRow = TreeRow<Wanted>;

type Open = (wanted: Wanted) => void;
/** A system, and its cameras by their ids. */
type Source = { server: Server; cameras: ReadonlyMap<string, Camera> };
/**
 * What a row shows: its text, the class names added to "item", and its glyph.
 */
type Look = { name: string; look: string; picture: GlyphName };

/** All administration pages that the user may open, the long list of systems last. Of one that isn't loaded there are none. */
export function listPages(systems: readonly SystemRecord[], open: Open): PageRow[] {
  // A system whose log-in isn't done or that the user may not administer drops out here, so its
  // rights needn't be looked at again for this below.
  const listed = systems
    .filter(({ loaded, server }) => loaded && accessTo(server).isListed)
    .toSorted((one, other) => byName(one.server, other.server));
  return [
    drawPage(
      { name: 'pageClient' },
      { name: _('Client Settings'), look: 'client', picture: 'ptz_settings' },
      open,
    ),
    drawPage(
      { name: 'pageEditSystems' },
      { name: _('System Log-ins'), look: 'editSystems', picture: 'user' },
      open,
    ),
    {
      ...drawPage({ name: 'pageSystems' }, { name: _('Systems'), look: 'systems', picture: 'server' }, open),
      children: listed.map((system) => drawSystem(system, open)),
    },
  ];
}

/**
 * The key of the page serves as the key of the row and as its mark. Marking a page by its key
 * therefore finds the row again, even after all rows were drawn anew from new records.
 */
function drawPage(wanted: Wanted, { name, look, picture }: Look, open: Open): PageRow {
  const key = keyOfPage(wanted);
  return {
    key,
    name,
    item: wanted,
    picture,
    look: `item ${look}`,
    marks: [key],
    onClick: () => open(wanted),
  };
}

function drawSystem(system: SystemRecord, open: Open): PageRow {
  const { server } = system;
  const { canConfigure, canManageUsers } = accessTo(server);
  const draw = (name: string, look: Look) => drawPage({ name, systemId: server.id }, look, open);
  return {
    ...draw('pageSystemInformation', { name: server.name, look: 'systemInfo', picture: 'storage' }),
    isLocked: !canConfigure && !canManageUsers,
    // A function and not a list, so devices aren't sorted and matched before somebody asks for
    // them.
    children() {
      const devices = system.devices.toSorted((one, other) => compareText(one.name, other.name));
      // A device with a host name is reached over the network, and its cameras go straight below
      // "IP Cameras" without a row of its own. One without gets a row below "System", provided it
      // has cameras; otherwise it is left out.
      const reached = devices.filter(({ hostName }) => hostName);
      const builtIn = devices.filter(({ hostName, cameraInfo }) => !hostName && cameraInfo.length > 0);
      // Ids are made into text here and at each lookup, so a number and its text find the same
      // camera.
      const source = { server, cameras: new Map(system.cameras.map((camera) => [`${camera.id}`, camera])) };
      // A missing right leaves false in the list, which the filter at the end takes out.
      return [
        canConfigure && {
          ...draw('pageSystem', { name: _('System'), look: 'system', picture: 'info' }),
          startsClosed: true,
          children: builtIn.map((device) => drawDevice(source, device, open)),
        },
        canConfigure && {
          ...draw('pageSystemAddIpCameras', {
            name: _('IP Cameras'),
            look: 'addIpCameras',
            picture: 'videocam_add',
          }),
          startsClosed: true,
          children: reached.flatMap((device) => drawCameras(source, device, open)),
        },
        canManageUsers && draw('pageUsers', { name: _('Users'), look: 'users', picture: 'user' }),
      ].filter((row) => row !== false);
    },
  };
}

/**
 * A device with an empty name goes by its model.
 */
function drawDevice(source: Source, device: DeviceConfig, open: Open): PageRow {
  const wanted = { name: 'pageSystemDeviceSettings', systemId: source.server.id, parameters: [device] };
  return {
    ...drawPage(
      wanted,
      { name: device.name || device.model, look: 'deviceSettings', picture: 'input' },
      open,
    ),
    children: drawCameras(source, device, open),
  };
}

/** The cameras of a device, each with its further streams below it. Those that are disabled aren't there. */
function drawCameras(source: Source, device: DeviceConfig, open: Open): PageRow[] {
  // Gives a list of one row or none, so flatMap leaves out cameras that are disabled or that the
  // system doesn't know.
  const draw = ({ id }: DeviceConfigCameraInfo): PageRow[] => {
    const camera = source.cameras.get(`${id}`);
    return camera && !camera.disabled ? [drawCamera(source, device, camera, open)] : [];
  };
  const { cameraInfo } = device;
  // With cameras 1 and 2, where 2 has the parent 1, the streams of 1 are [2]. A stream whose
  // parent is itself a stream appears nowhere, since only primary cameras are asked for theirs.
  const streamsOf = (primary: DeviceConfigCameraInfo) =>
    cameraInfo.filter(({ isPrimary, parentId }) => !isPrimary && `${parentId}` === `${primary.id}`);
  return cameraInfo
    .filter(({ isPrimary }) => isPrimary)
    .flatMap((primary) => {
      const streams = streamsOf(primary).flatMap(draw);
      // If the primary camera has no row, its streams go with it, even those that could be shown.
      // Without streams the row gets no children.
      return draw(primary).map((row) => (streams.length > 0 ? { ...row, children: streams } : row));
    });
}

/**
 * The device comes first in the parameters and the camera second; whoever reads them goes by
 * position.
 */
const drawCamera = ({ server }: Source, device: DeviceConfig, camera: Camera, open: Open): PageRow =>
  drawPage(
    { name: 'pageSystemCameraSettings', systemId: server.id, parameters: [device, camera] },
    {
      name: camera.name,
      look: camera.ptz ? 'cameraSettings ptz' : 'cameraSettings',
      picture: camera.ptz ? 'pan_tilt_zoom' : 'videocam',
    },
    open,
  );

/**
 * Compares by character codes, so "Z" comes before "a". Equal names give 0 and keep the order they
 * had.
 */
const compareText = (one: string, other: string): number => (one < other ? -1 : Number(one > other));
