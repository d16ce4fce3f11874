import * as KZWEB2 from '../../../api-v2';
import { AudioDevice } from '../../types/AudioDevice';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { Permission, type PermissionFlag } from '../../types/Permission';
import { ptzTypes } from '../../types/PtzTypes';
import { isCloudCopy } from '../../types/SearchItem';
import type { ServerPermissions } from '../../types/ServerPermissions';
import { getServerKey } from '../../types/StoreUtils';
import HostDeviceStore from '../HostDeviceStore';
import PermissionsStore from '../PermissionsStore';

/* What the user may do with one item. Whoever offers something asks here, and so does whoever carries it out. */

const { live, search } = Permission;

/** What each right takes of a recorder. Without `base`, nothing of its area is allowed. */
const FLAGS = {
  /** See live video, wherever it comes from: a view, a group, an event. */
  watch: [live.base],
  /** Choose among all cameras of a recorder for that. Views, groups and maps are lists of their own. */
  listCameras: [live.base, live.cameras],
  /** Hear live sound. */
  listen: [live.base],
  /** Move a camera. */
  steer: [live.base, live.ptz],
  talk: [live.base, live.twoWayAudio],
  /** Keep or share a live picture. */
  saveLive: [live.base, live.saveImage],
  /** Send live video to other displays. */
  push: [live.base, live.videoPush],
  /** Run event profiles. */
  monitor: [live.base, live.eventMonitor],
  search: [search.base],
  /** Keep or share a recorded picture. */
  saveRecorded: [search.base, search.saveImage],
} satisfies Record<string, readonly PermissionFlag[]>;

/** `configure`: change the settings of cameras, which comes with the user's role. */
export type Right = keyof typeof FLAGS | 'configure';

/** The recorder itself stands for whatever it has. */
export type Item = Camera | AudioDevice | KZWEB2.AudioDevice | KZWEB2.Server;

/** The words with which something is refused. */
export const REFUSALS = {
  watch: KZ.N_('No permission to watch live.'),
  search: KZ.N_('No permission to search.'),
} satisfies Partial<Record<Right, string>>;

/**
 * Whether the user may do something with an item, by what its recorder has last allowed and what the item is. It reads the
 * stores, so that `useStores` and `followStores` follow it.
 */
export function may(right: Right, item: Item): boolean {
  if (item instanceof KZWEB2.Server) return isGranted(right, getServerKey(item));
  if (item instanceof KZWEB2.AudioDevice) return mayWithSound(right, item);
  if (item instanceof AudioDevice) return mayWithSound(right, item.source);
  return mayWithCamera(right, item);
}

function mayWithSound(right: Right, device: KZWEB2.AudioDevice): boolean {
  if (isLive(right) && device.isSearchOnly) return false;
  if (right === 'talk' && !(device.supportsOutput && HostDeviceStore.getAudioCaptureSupported()))
    return false;
  return isGranted(right, getServerKey(device.server));
}

function mayWithCamera(right: Right, camera: Camera): boolean {
  // Everybody may look around in a fisheye picture, also in a recorded one: it moves no camera.
  if (right === 'steer' && camera.getPtzType() === ptzTypes.digital) return true;
  if (isLive(right) && (!recorderCameraOf(camera) || camera.isSearchOnly())) return false;
  return isGranted(right, camera.serverKey, isCloudCopy(camera));
}

const isLive = (right: Right) => right !== 'configure' && FLAGS[right][0] === live.base;

/** What nothing speaks against before a recorder has told. Who is refused by mistake would take that for the truth. */
const PRESUMED: readonly Right[] = ['watch', 'listCameras', 'listen', 'search'];

/** @param isCopied whether the cloud has it too, which can be searched without the recorder */
function isGranted(right: Right, serverKey: string, isCopied = false): boolean {
  // What the archive allows stems from an earlier log-in, and may have changed since.
  const granted =
    PermissionsStore.getServerPermissions(serverKey) ??
    (isCopied ? PermissionsStore.getArchivePermissions(serverKey) : undefined);
  return granted ? holds(right, granted) : PRESUMED.includes(right);
}

const holds = (right: Right, granted: ServerPermissions): boolean =>
  right === 'configure' ? granted.canConfigure : granted.hasAllPermissions(FLAGS[right]);

type Allowed = { permissions: object; cameras: readonly Camera[] };

/** What was left of each list, by right. */
const lists = new WeakMap<readonly Camera[], Map<Right, Allowed>>();

/** The cameras with which the user may do something: the very same list until it or the rights change. */
export function onlyAllowed(right: Right, cameras: readonly Camera[]): readonly Camera[] {
  const permissions = PermissionsStore.getState();
  const known = lists.get(cameras) ?? new Map<Right, Allowed>();
  const last = known.get(right);
  if (last?.permissions === permissions) return last.cameras;
  const allowed = cameras.filter((camera) => may(right, camera));
  lists.set(cameras, known.set(right, { permissions, cameras: allowed }));
  return allowed;
}
