/*
 * Joins the groups of a panel's menu into one flat list, in the order of the calls. Every group
 * reads the same facts, and a group that returns a list may return an empty one, which then adds
 * nothing. Only the class of the item is asked here, as some groups need a camera or a map to work
 * with.
 */
import { Camera } from '../../../api-v2/video/Camera';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import type { MenuEntries } from '../../kit/menu/entries';
import { digitalPtzEntry, mapZoomEntry } from './digitalPtzEntries';
import { itemEntries } from './itemEntries';
import type { MenuFacts } from './MenuFacts';
import { presetsEntries } from './presetsEntries';
import { quickReplayEntries } from './quickReplayEntries';
import { recordingEntries } from './recordingEntries';
import { thumbnailEntries } from './thumbnailEntries';

/** @param highlight marks panels for as long as an entry that means them is pointed at */
export function buildMenu(facts: MenuFacts, highlight: (panels: readonly number[]) => void): MenuEntries {
  const { item } = facts;
  return [
    ...itemEntries(facts),
    ...recordingEntries(facts),
    ...thumbnailEntries(facts),
    ...(item instanceof Camera
      ? [
          ...quickReplayEntries(facts, item, highlight),
          digitalPtzEntry(facts.panel, item),
          ...presetsEntries(facts, item),
        ]
      : []),
    ...(item instanceof RecorderMap ? [mapZoomEntry(facts, item)] : []),
  ];
}
