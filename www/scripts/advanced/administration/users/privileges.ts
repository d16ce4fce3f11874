/*
 * Lists, area by area, the permission values that a group can be given, with the name and picture
 * that go with each. The arrays keep the order of the page, and `valuesOf` turns an area into
 * plain numbers, the title's first. `privilegesOf` in groupRights.ts compares what the recorder
 * says of a group with those numbers, so an entry added or removed here can also change what it
 * returns for the groups that every recorder has.
 */
import { userPermissions } from '../../../api-v2/head/permissionTables';
import { N_ } from '../../core/texts';
import type { GlyphName } from '../../kit/glyph';

/**
 * Only `value` tells the entries apart: names and pictures come more than once, such as Groups
 * under both Live and Search.
 */
export type Privilege = { readonly value: number; readonly name: string; readonly picture: GlyphName };

export type Area = {
  /**
   * groupRights.ts picks areas by this key for a group of the recorder's own whose rights aren't
   * told. With the level `liveAndSearch` such a group gets 23 values: 11 from live and 12 from
   * search, the base of each included.
   */
  readonly key: 'live' | 'search' | 'config';
  readonly name: string;
  readonly picture: GlyphName;
  /** The permission to use the area at all, which its title stands for. */
  readonly base?: number;
  /**
   * Doesn't hold the base, which `valuesOf` puts in front of these where there is one. The
   * configuration area has none and so yields just its four values.
   */
  readonly privileges: readonly Privilege[];
};

const { livePermissions: live, searchPermissions: search, configPermissions: config } = userPermissions;

/** What a group can be allowed to do, in the order of the page. */
export const areas: readonly Area[] = [
  {
    key: 'live',
    name: N_('Live'),
    picture: 'videocam',
    base: live.base,
    privileges: [
      { value: live.groups, name: N_('Groups'), picture: 'folder' },
      { value: live.maps, name: N_('Maps'), picture: 'map' },
      { value: live.views, name: N_('Views'), picture: 'layouts' },
      { value: live.quickReplay, name: N_('Quick Replay'), picture: 'replay_10' },
      { value: live.ptz, name: N_('PTZ'), picture: 'pan_tilt_zoom' },
      { value: live.twoWayAudio, name: N_('Two-Way Audio'), picture: 'mic' },
      { value: live.eventMonitor, name: N_('Event Monitor'), picture: 'notifications' },
      { value: live.saveImage, name: N_('Save Image'), picture: 'image' },
      { value: live.printImage, name: N_('Print Image'), picture: 'image' },
      { value: live.cameras, name: N_('Cameras'), picture: 'videocam' },
    ],
  },
  {
    key: 'search',
    name: N_('Search'),
    picture: 'search',
    base: search.base,
    privileges: [
      { value: search.groups, name: N_('Groups'), picture: 'folder' },
      { value: search.maps, name: N_('Maps'), picture: 'map' },
      { value: search.views, name: N_('Views'), picture: 'layouts' },
      { value: search.events, name: N_('Events'), picture: 'list_search' },
      { value: search.saveImage, name: N_('Save Image'), picture: 'image' },
      { value: search.printImage, name: N_('Print Image'), picture: 'image' },
      { value: search.burnDisc, name: N_('Burn Disc'), picture: 'save' },
      { value: search.exportVideo, name: N_('Export Video'), picture: 'download' },
      { value: search.smartSearch, name: N_('Smart Search'), picture: 'motion_detection' },
      { value: search.cases, name: N_('Cases'), picture: 'briefcase' },
      { value: search.cameras, name: N_('Cameras'), picture: 'videocam' },
    ],
  },
  {
    key: 'config',
    name: N_('Configuration'),
    picture: 'ptz_settings',
    privileges: [
      { value: config.userAdmin, name: N_('Users'), picture: 'user' },
      { value: config.viewAdmin, name: N_('Views'), picture: 'layouts' },
      { value: config.caseAdmin, name: N_('Cases'), picture: 'briefcase' },
      { value: config.userViewAdmin, name: N_('Views of Users'), picture: 'user' },
    ],
  },
];

/** All that has a box, the titles included. */
export const valuesOf = ({ base, privileges }: Area): readonly number[] => [
  ...(base === undefined ? [] : [base]),
  ...privileges.map(({ value }) => value),
];
