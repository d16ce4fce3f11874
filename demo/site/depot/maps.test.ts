import { createCanvas } from '@napi-rs/canvas';
import { uniq } from 'es-toolkit';
import { expect, test } from 'vitest';
import { mapItemTypes } from '../../../www/scripts/api-v2/head/itemTypes';
import type { Rectangle } from '../../pictures/Picture';
import { PLAN_SIZE } from '../../pictures/plans/extents';
import type { MapItem } from '../arrangements';
import { depot } from '.';

const { cameras, triggers, maps } = depot();
const items = maps.flatMap((map) => map.items);

const idsOf = (type: number) => items.filter((item) => item.type === type).map(({ id }) => id);

test('each camera and trigger stands on one map, and all that a map can show occurs', () => {
  const standing = cameras.filter(({ parent }) => parent === undefined);
  expect(idsOf(mapItemTypes.camera).toSorted()).toEqual(standing.map(({ id }) => id).toSorted());
  expect(idsOf(mapItemTypes.softTrigger).toSorted()).toEqual(triggers.map(({ id }) => id));
  expect(uniq(items.map(({ shape }) => shape))).toEqual(expect.arrayContaining(['balloon', 'square', 'pin']));
  const sides = items.map(({ caption = 'bottom' }) => caption);
  expect(uniq(sides)).toEqual(expect.arrayContaining(['top', 'bottom', 'left', 'right']));
});

/** Pixels of a panel that is a quarter of a small desktop. */
const PANEL_WIDTH = 600;
const SCALE = PANEL_WIDTH / PLAN_SIZE.width;
const CAPTION_HEIGHT = 16;

function nameOf({ type, id }: MapItem): string | undefined {
  const named = new Map<number, readonly { id: number; name: string }[]>([
    [mapItemTypes.camera, cameras],
    [mapItemTypes.softTrigger, triggers],
    [mapItemTypes.group, maps],
  ]);
  return named.get(type)?.find((one) => one.id === id)?.name;
}

const context = createCanvas(1, 1).getContext('2d');
context.font = 'bold 13.4px "DejaVu Sans", Verdana, sans-serif'; // a wide one

/** Where an item and its caption lie in the panel. A pin stands above its place, a link on the edge inside of it. */
function boxesOf(item: MapItem): Rectangle[] {
  const name = nameOf(item);
  if (name === undefined) return [];
  const [width, height] = [30, item.shape === 'pin' ? 40 : 30];
  const middle = Math.min(Math.max(item.x * SCALE, width / 2), PANEL_WIDTH - width / 2);
  const x = middle - width / 2;
  const y = Math.max(0, item.shape === 'pin' ? item.y * SCALE - height : item.y * SCALE - height / 2);
  const long = context.measureText(name).width;
  const places = {
    top: { x: middle - long / 2, y: y - CAPTION_HEIGHT - 3 },
    bottom: { x: middle - long / 2, y: y + height + 2 },
    left: { x: x - 4 - long, y: y + 7 },
    right: { x: x + width + 4, y: y + 7 },
    none: { x, y },
  };
  const caption = { ...places[item.caption ?? 'bottom'], width: long, height: CAPTION_HEIGHT };
  return [{ x, y, width, height }, caption];
}

const doOverlap = (one: Rectangle, other: Rectangle) =>
  one.x < other.x + other.width &&
  other.x < one.x + one.width &&
  one.y < other.y + other.height &&
  other.y < one.y + one.height;

test.each(maps)('in a quarter of a small desktop, nothing covers anything on the map $name', (map) => {
  const boxes = map.items.map((item) => ({ name: nameOf(item), parts: boxesOf(item) }));
  const covered = boxes.flatMap((one, index) =>
    boxes
      .slice(index + 1)
      .filter((other) => one.parts.some((part) => other.parts.some((part2) => doOverlap(part, part2))))
      .map((other) => `${one.name} and ${other.name}`),
  );
  expect(covered).toEqual([]);
  const panel = { x: 0, y: 0, width: PANEL_WIDTH, height: PLAN_SIZE.height * SCALE };
  const isCut = ({ x, y, width, height }: Rectangle) =>
    x < 0 || y < 0 || x + width > panel.width || y + height > panel.height;
  expect(boxes.filter(({ parts }) => parts.some(isCut)).map(({ name }) => name)).toEqual([]);
});
