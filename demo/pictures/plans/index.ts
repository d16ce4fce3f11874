/*
 * Turns the name of a plan into a PNG. The name picks both the drawing and its extent, and the
 * sheet scales the context, so that drawings can count in metres.
 */
import { createCanvas } from '@napi-rs/canvas';
import { drawBasement, drawGroundFloor, drawRoofLevel, drawYard } from './depotPlans';
import { extents, PLAN_SIZE, type PlanName } from './extents';
import { drawEmptyRoom, drawGatehouse } from './otherPlans';
import { Sheet } from './Sheet';

const drawings: Record<PlanName, (sheet: Sheet) => void> = {
  yard: drawYard,
  groundFloor: drawGroundFloor,
  roofLevel: drawRoofLevel,
  basement: drawBasement,
  gatehouse: drawGatehouse,
  emptyRoom: drawEmptyRoom,
};

/** Each is drawn once. */
const drawn = new Map<PlanName, Promise<Buffer>>();

/** The picture of a map, as a PNG file. */
export function drawPlan(name: PlanName): Promise<Buffer> {
  // The promise itself is kept, so a second call during the encoding shares the first one's work.
  const plan = drawn.get(name) ?? draw(name);
  drawn.set(name, plan);
  return plan;
}

function draw(name: PlanName): Promise<Buffer> {
  const canvas = createCanvas(PLAN_SIZE.width, PLAN_SIZE.height);
  drawings[name](new Sheet(canvas.getContext('2d'), extents[name]));
  return canvas.encode('png');
}
