export type Size = { width: number; height: number };
export type EdgeName = 'left' | 'right' | 'top' | 'bottom';

export type Edge = {
  /** Tells screen readers what the edge changes, such as "Width of the column". */
  label: string;
  /** The least and the largest size, in pixels. They are asked at every step, and may follow the window. */
  limits: () => readonly [least: number, most: number];
};

export type Edges = Partial<Record<EdgeName, Edge>>;

/** What an edge changes, and whether it does so with the pointer or against it. */
export const directions = {
  left: { side: 'width', sign: -1 },
  right: { side: 'width', sign: 1 },
  top: { side: 'height', sign: -1 },
  bottom: { side: 'height', sign: 1 },
} as const;

/** The nearest size that the edge allows, in whole pixels. */
export function withinLimits({ limits }: Edge, size: number): number {
  const [least, most] = limits();
  return Math.round(Math.max(least, Math.min(most, size)));
}

/** The size that an element gets when some of its edges are moved. */
export function sizeAfter(edges: Edges, { width, height }: Size, by: { dx: number; dy: number }): Size {
  const size = { width, height };
  for (const [name, edge] of Object.entries(edges) as [EdgeName, Edge][]) {
    const { side, sign } = directions[name];
    size[side] = withinLimits(edge, size[side] + sign * (side === 'width' ? by.dx : by.dy));
  }
  return size;
}
