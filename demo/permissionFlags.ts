/*
 * Translates a user group into flags under other names. `LIVE` and `SEARCH` pair each outward name
 * with a right, `mayLive` or `maySearch` answers for that right, and the answers stand beside the
 * group's role in one flat object.
 */
import { mayConfigure, mayLive, maySearch } from './rights';
import type { UserGroup } from './site/records';

/** The permissions by the names that recorders without user groups give them. */
const LIVE = {
  live: 'base',
  live_groups: 'groups',
  live_maps: 'maps',
  live_views: 'views',
  quick_replay: 'quickReplay',
  ptz: 'ptz',
  two_way_audio: 'twoWayAudio',
  event_monitor: 'eventMonitor',
  live_save_image: 'saveImage',
  live_print_image: 'printImage',
  live_cameras: 'cameras',
  video_push: 'videoPush',
} as const;

/**
 * Both tables are spread into the same object, this one last, so a name may stand in just one of
 * them: a repeated one would lose its live answer. Hence `live_save_image` there and `save_image`
 * here, though both ask for `saveImage`.
 */
const SEARCH = {
  search: 'base',
  search_groups: 'groups',
  search_maps: 'maps',
  search_views: 'views',
  search_events: 'events',
  save_image: 'saveImage',
  print_image: 'printImage',
  burn_disc: 'burnDisc',
  export_video: 'exportVideo',
  smart_search: 'smartSearch',
  search_cases: 'cases',
  search_cameras: 'cameras',
} as const;

/** What a group may do, as one flag for each permission. */
export const permissionFlags = (group: UserGroup) => ({
  user_permissions: {
    accessLevel: group.role,
    ...mapValues(LIVE, (right) => mayLive(group, right)),
    ...mapValues(SEARCH, (right) => maySearch(group, right)),
  },
  admin_access_permissions: {
    users: mayConfigure(group, 'userAdmin'),
    views: mayConfigure(group, 'viewAdmin'),
  },
});

/**
 * Keeps names and order and replaces the values: `{ ptz: 'ptz' }` becomes `{ ptz: mayLive(group,
 * 'ptz') }`.
 */
function mapValues<Value, Result>(record: Readonly<Record<string, Value>>, map: (value: Value) => Result) {
  return Object.fromEntries(Object.entries(record).map(([name, value]) => [name, map(value)]));
}
