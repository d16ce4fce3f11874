import * as KZWEB2 from '../../../api-v2';

/** The edge of a panel along which its bar lies. */
export type Edge = 'top' | 'right' | 'bottom' | 'left';

const { left, right, top } = KZWEB2.overlayPosition;
const edges: Readonly<Record<number, Edge>> = { [left]: 'left', [right]: 'right', [top]: 'top' };

export const getEdge = ({ position }: KZWEB2.Association): Edge => edges[position] ?? 'bottom';

export const isUpright = (association: KZWEB2.Association): boolean =>
  ['left', 'right'].includes(getEdge(association));
