import { type Canvas, createCanvas } from '@napi-rs/canvas';
import type { Lens } from '../space/Lens';
import { fillHalo, type Patch } from './patches';

/** Without lamps, everything that a lens sees has the same veil. A camera that turns needs one for each picture. */
let plain: { lens: Lens; veil: Canvas } | undefined;

const leaveSameEdge = (one: Lens, other: Lens) =>
  one.width === other.width &&
  one.height === other.height &&
  (one.view.angle === 'fisheye') === (other.view.angle === 'fisheye');

/** What lies over everything in a picture: the shine of lamps and the dark edge that a lens leaves. */
export function veilFor(patches: readonly Patch[], lens: Lens): Canvas {
  if (patches.some(({ halo }) => halo)) return paintVeil(patches, lens);
  if (!plain || !leaveSameEdge(plain.lens, lens)) plain = { lens, veil: paintVeil([], lens) };
  return plain.veil;
}

function paintVeil(patches: readonly Patch[], { view, width, height, radius }: Lens): Canvas {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  for (const { halo } of patches) if (halo) fillHalo(context, halo);
  const isFisheye = view.angle === 'fisheye';
  const reach = isFisheye ? radius : Math.hypot(width, height) / 2;
  const edge = context.createRadialGradient(width / 2, height / 2, reach * 0.5, width / 2, height / 2, reach);
  edge.addColorStop(0, 'rgba(0,0,0,0)');
  edge.addColorStop(isFisheye ? 0.97 : 1, 'rgba(0,0,0,0.18)');
  if (isFisheye) edge.addColorStop(1, '#000000');
  context.fillStyle = edge;
  context.fillRect(0, 0, width, height);
  return canvas;
}
