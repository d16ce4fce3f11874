import type { mapItemCaptionPositionTypes, mapItemShapeTypes } from '../../www/scripts/api-v2/head/itemTypes';
import type { digitalPtzTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import type { Rectangle } from '../pictures/Picture';
import type { PlanName } from '../pictures/plans/extents';

/** A panel shows a camera, by its id, a part of a camera's picture, or a map; null leaves it empty. */
export type Panel = number | DigitalPanel | { map: number } | null;

export type DigitalPanel = { camera: number; digitalPtz: keyof typeof digitalPtzTypes; part: Rectangle };

export const isDigital = (panel: Panel | undefined): panel is DigitalPanel =>
  typeof panel === 'object' && panel !== null && 'camera' in panel;

export type View = {
  id: string;
  name: string;
  description?: string;
  /** The names of the folders that lead to it. */
  folder: string[];
  layout: Layout;
  panels: Panel[];
  microphone?: number;
};

export type Layout = {
  name: string;
  columns: number;
  rows: number;
  widescreen: boolean;
  slots: { x: number; y: number; width: number; height: number }[];
};

export type Tour = {
  name: string;
  description: string;
  folder: string[];
  /** Each names its view by the folders that lead to it and its name, parted by line breaks. */
  steps: { view: string; seconds: number }[];
};

export type Item = { id: number; type: number };

export type FloorPlan = {
  id: number;
  parent?: number;
  name: string;
  description: string;
  /** Its picture. */
  plan: PlanName;
  items: MapItem[];
  /** Where several recorders have a map of this name, theirs is one, with the items of all. */
  isShared?: boolean;
};

export type MapItem = Item & {
  /** In pixels of the plan, as is `y`. */
  x: number;
  y: number;
  /** Degrees, in steps of 45. */
  rotation?: number;
  /** A balloon unless told otherwise. */
  shape?: keyof typeof mapItemShapeTypes;
  /** Where its name stands; below it unless told otherwise. */
  caption?: keyof typeof mapItemCaptionPositionTypes;
  /** Of the caption, in six hexadecimal digits; white unless told otherwise. */
  color?: string;
};

export type Group = { name: string; description: string; icon: number; items: Item[] };
