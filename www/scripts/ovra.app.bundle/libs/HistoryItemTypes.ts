import type { ItemId } from '../../api-v2/ItemId';

/** The kinds of things whose uses are remembered. The values stand in stored documents and backups. */
export const HistoryItemTypes = {
  camera: 'camera',
  sensor: 'sensor',
  audioDevice: 'audioDevice',
  ptzPreset: 'ptzPreset',
  eventMonitorProfile: 'eventMonitorProfile',
  tour: 'tour',
  view: 'view',
  clientView: 'clientView',
  softTrigger: 'softTrigger',
  server: 'server',
  service: 'service',
} as const;

export type HistoryItemType = (typeof HistoryItemTypes)[keyof typeof HistoryItemTypes];

/** Names one thing that can be used, in a way that outlives a run. */
export type UsedItem = {
  /** The key of its recorder or its web service; empty where it has neither. */
  key: string;
  itemId: ItemId;
  itemType: HistoryItemType;
  /** That of a sensor, whose own id is used again on other devices. Earlier versions didn't keep it. */
  deviceId?: ItemId;
};
