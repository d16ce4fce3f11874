import type { Item } from './arrangements';

/** One case may lie on several recorders; each of them lists it. */
export type Case = { guid: string; name: string; description: string };

export type Bookmark = {
  guid: string;
  name: string;
  description: string;
  start: Date;
  end: Date;
  case: string | null;
  items: OnRecorder<Item>[];
};

/** Something on the recorder that lists it, unless it names another one. */
type OnRecorder<Thing> = Thing & { recorder?: number };

/** Event monitoring: what a client shows when something happens. */
export type Profile = {
  name: string;
  description: string;
  type: number;
  showEventsList: boolean;
  showNewestEvent: boolean;
  events: Link[];
};

export type Link = {
  guid: string;
  /** 1 to 10. */
  priority: number;
  confirm: boolean;
  /** Seconds. */
  timeout: number;
  message: string;
  source: OnRecorder<{ id: string; type: number; extra: string; any: boolean }> | null;
  target: OnRecorder<{ value: string; type: number; extra: string; folders: string[] }> | null;
};

/** What a sensor may do that a link waits for. */
export const sensorExtras = { alarm: '1', alert: '-1' } as const;

export type AnalyticRule = {
  id: number;
  name: string;
  camera: number;
  /** Listens to this microphone, which stands beside the camera, in place of watching. */
  microphone?: number;
  /** What sets it off when it comes into the picture; people, unless told otherwise. */
  looksFor?: 'person' | 'vehicle';
  /** The colour of its marks, "#RRGGBB". */
  color: string;
  /** What its events tell besides their time. An outline without a value is that of what has set it off. */
  metadata: { key: string; valueType: number; value?: string | number }[];
};

/** Something that goes on until somebody sees to it. */
export type RecorderEvent = {
  event: number;
  time: Date;
  device: number;
  extra?: { item: number; type: number };
};
