import { type Canvas, createCanvas } from '@napi-rs/canvas';
import type { Lens } from '../space/Lens';
import { fillHalo, type Patch } from './patches';

/** What lies over everything in a picture: the shine of lamps and the dark edge that a lens leaves. */
export function paintVeil(patches: readonly Patch[], { view, width, height, radius }: Lens): Canvas {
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
