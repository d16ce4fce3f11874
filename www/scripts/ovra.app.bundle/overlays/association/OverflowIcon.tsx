import { Icon } from '../../common/icons/Icon';
import { Icons } from '../../common/icons/Icons';
import type { Edge } from './edges';

/** By the edge of the bar: towards its menu, and back. */
const ARROWS: Readonly<Record<Edge, readonly [opening: string, closing: string]>> = {
  top: [Icons.ellipsisArrowDown, Icons.ellipsisArrowUp],
  right: [Icons.ellipsisArrowLeft, Icons.ellipsisArrowRight],
  bottom: [Icons.ellipsisArrowUp, Icons.ellipsisArrowDown],
  left: [Icons.ellipsisArrowRight, Icons.ellipsisArrowLeft],
};

type OverflowIconProps = { edge: Edge; isMenuOpen?: boolean; className?: string };

/** Says that there is more than the bar has room for. */
export const OverflowIcon = ({ edge, isMenuOpen = false, className }: OverflowIconProps) => (
  <Icon icon={ARROWS[edge][isMenuOpen ? 1 : 0]} className={className} />
);
