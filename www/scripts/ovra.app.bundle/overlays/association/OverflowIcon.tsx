import { Icon } from '../../common/icons/Icon';
import { Icons } from '../../common/icons/Icons';
import type { Edge } from './edges';

/** By the edge of the bar: towards its menu, and back. */
const ARROWS: Readonly<Record<Edge, readonly [opening: string, closing: string]>> = {
  top: [Icons.ellipsisArrowDown, Icons.ellipsisArrowUp],
  right: [Icons.ellipsisArrowRight, Icons.ellipsisArrowLeft],
  bottom: [Icons.ellipsisArrowUp, Icons.ellipsisArrowDown],
  left: [Icons.ellipsisArrowLeft, Icons.ellipsisArrowRight],
};

type OverflowIconProps = { edge: Edge; isMenuOpen?: boolean };

/** Says that there is more than the bar has room for. */
export const OverflowIcon = ({ edge, isMenuOpen = false }: OverflowIconProps) => (
  <Icon icon={ARROWS[edge][isMenuOpen ? 1 : 0]} />
);
