import type { LivePanelsProps } from './LivePanelsProps';

/** The live cameras in one long list. */
export const LiveScrollView = (_: LivePanelsProps) => null;
