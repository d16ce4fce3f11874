import type { SKRSContext2D } from '@napi-rs/canvas';

/** Two places or more in metres, to the right and down: x, y, x, y and so on. */
export type Way = readonly number[];

/** All of them are dark and next to grey: on a map, only what happens has a colour. */
export const tones = {
  ground: '#191f24',
  green: '#1a2523',
  tree: '#23312d',
  road: '#212930',
  floor: '#27313a',
  room: '#2d3943',
  thing: '#374651',
  edge: '#4c5d69',
  mark: '#3b4953',
  partition: '#697a86',
  wall: '#93a4b0',
} as const;

export type Tone = keyof typeof tones;

/** Draws a plan in metres, as seen from above. */
export class Sheet {
  constructor(
    readonly context: SKRSContext2D,
    { left, top, pixelsPerMetre }: { left: number; top: number; pixelsPerMetre: number },
  ) {
    context.scale(pixelsPerMetre, pixelsPerMetre);
    context.translate(-left, -top);
    context.lineJoin = 'round';
  }

  area(tone: Tone, x: number, y: number, width: number, height: number): void {
    this.context.fillStyle = tones[tone];
    this.context.fillRect(x, y, width, height);
  }

  /** Something that stands there: it has an edge. */
  thing(x: number, y: number, width: number, height: number, radius = 0.15): void {
    const { context } = this;
    context.beginPath();
    context.roundRect(x, y, width, height, radius);
    context.fillStyle = tones.thing;
    context.fill();
    context.lineWidth = 0.12;
    context.strokeStyle = tones.edge;
    context.stroke();
  }

  round(tone: Tone, x: number, y: number, radius: number): void {
    this.context.beginPath();
    this.context.arc(x, y, radius, 0, 2 * Math.PI);
    this.context.fillStyle = tones[tone];
    this.context.fill();
  }

  /** @param dashes how many metres are drawn, and how many left out */
  line(tone: Tone, width: number, way: Way, dashes: readonly number[] = []): void {
    const { context } = this;
    context.beginPath();
    for (let index = 0; index < way.length; index += 2) context.lineTo(way[index] ?? 0, way[index + 1] ?? 0);
    context.lineWidth = width;
    context.strokeStyle = tones[tone];
    context.setLineDash([...dashes]);
    context.stroke();
    context.setLineDash([]);
  }

  walls(tone: 'wall' | 'partition', x: number, y: number, width: number, height: number): void {
    this.context.lineWidth = tone === 'wall' ? 0.45 : 0.22;
    this.context.strokeStyle = tones[tone];
    this.context.strokeRect(x, y, width, height);
  }

  /** An opening in a wall, so wide. */
  gap(x: number, y: number, width: number, direction: 'across' | 'down'): void {
    this.line('room', 0.6, direction === 'across' ? [x, y, x + width, y] : [x, y, x, y + width]);
  }

  /** The same with a door that stands open, and the way that it turns. */
  door(x: number, y: number, width: number, direction: 'across' | 'down'): void {
    const { context } = this;
    this.gap(x, y, width, direction);
    context.beginPath();
    context.moveTo(x, y);
    context.arc(
      x,
      y,
      width,
      direction === 'across' ? Math.PI / 2 : 0,
      direction === 'across' ? 0 : Math.PI / 2,
      direction === 'across',
    );
    context.lineWidth = 0.1;
    context.strokeStyle = tones.partition;
    context.stroke();
  }
}
