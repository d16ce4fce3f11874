import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import type { Camera } from '../../../api-v2/video/Camera';
import type { SystemRecord } from '../../core/records';
import { _ } from '../../core/texts';
import { keyOf } from '../../items/keyOf';
import type { TreeRow } from '../../kit/tree/TreeRow';
import { allowedIn, isAllowed, isConfiguring, type Kind } from './groupRights';

/** What can be pressed without ending the preview of a camera. */
export type PermissionItem = Camera | 'cameras';

type PermissionsConfig = {
  system: SystemRecord;
  group: UserGroup;
  isLocked: boolean;
  /** Of these, the group can't be saved before all rows have come. */
  awaited: readonly Kind[];
  onChange: (kind: Kind, id: string, isTicked: boolean) => void;
  /** The box of a whole kind also stands for what comes later. */
  onChangeAll: (kinds: readonly Kind[], isTicked: boolean) => void;
  onPreview: (camera: Camera) => void;
};

/** The cameras and soft triggers that a group may use, as rows of a tree. */
export function drawPermissions(config: PermissionsConfig): TreeRow<PermissionItem>[] {
  const { system, group, onChange, onChangeAll, onPreview } = config;
  const { cameras, triggers, server } = system;
  // Whoever may configure the system sees all of it.
  const isOpenToAll = isConfiguring(group);
  const isLocked = config.isLocked || isOpenToAll;

  const allowed = { cameras: allowedIn(group, 'cameras'), softTriggers: allowedIn(group, 'softTriggers') };
  const rowOf = (kind: Kind, id: string, onTicked?: () => void) => {
    const isTicked = isAllowed(allowed[kind], id);
    const onTick = () => {
      onChange(kind, id, !isTicked);
      onTicked?.();
    };
    return { tick: `${isTicked}`, isTickLocked: isLocked, onTick } as const;
  };
  const titleOf = (
    kinds: readonly Kind[],
    children: readonly TreeRow<PermissionItem>[],
    rows = children,
  ): Omit<TreeRow<PermissionItem>, 'key' | 'name'> => {
    const standsForAll = kinds.every((kind) => allowed[kind] === 'all');
    const isWhole = rows.length > 0 ? rows.every(({ tick }) => tick === 'true') : standsForAll;
    const isMixed = !isWhole && kinds.some((kind) => allowed[kind].length > 0);
    return {
      tick: isMixed ? 'mixed' : `${isWhole}`,
      isTickLocked: isLocked,
      isLocked: isOpenToAll,
      // All rows can be ticked without this, and what comes later isn't among them.
      description: standsForAll ? _('Includes what is added later') : undefined,
      onTick: () => onChangeAll(kinds, !isWhole),
      children,
    };
  };

  const noteOf = (kind: Kind) => (config.awaited.includes(kind) ? _('Loading…') : undefined);

  const cameraRows = cameras.map(
    (camera): TreeRow<PermissionItem> => ({
      key: `${camera.id}`,
      name: camera.name,
      item: camera,
      picture: camera.ptz ? 'pan_tilt_zoom' : 'videocam',
      look: camera.ptz ? 'ptz' : '',
      marks: [keyOf(camera)],
      onClick: () => onPreview(camera),
      ...rowOf('cameras', `${camera.id}`, () => onPreview(camera)),
    }),
  );
  const triggerRows = triggers.map(
    ({ id, name }): TreeRow<PermissionItem> => ({
      key: `${id}`,
      name,
      picture: 'toggle_on',
      ...rowOf('softTriggers', `${id}`),
    }),
  );
  const kinds: TreeRow<PermissionItem>[] = [
    {
      key: 'cameras',
      name: _('Video Inputs'),
      item: 'cameras',
      picture: 'videocam',
      look: 'videoInputs',
      note: noteOf('cameras'),
      ...titleOf(['cameras'], cameraRows),
    },
    {
      key: 'softTriggers',
      name: _('Soft Triggers'),
      picture: 'toggle_on',
      look: 'triggers',
      note: noteOf('softTriggers'),
      ...titleOf(['softTriggers'], triggerRows),
    },
  ];
  return [
    {
      key: 'system',
      name: server.name,
      picture: 'server',
      // A kind without any rows has no say in what the box of all of them shows.
      ...titleOf(['cameras', 'softTriggers'], kinds, [...cameraRows, ...triggerRows]),
      isLocked: false,
    },
  ];
}
