import type { Place } from '../core/elements';
import type { Sidebar } from '../core/types';

/** Chooses the section of the left column. */
export class SidebarButton {
  constructor(readonly config: Record<Sidebar, Place>) {}
}
