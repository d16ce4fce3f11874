import type { PanelSlot } from '../../actions/PanelActions';
import type { LiveCamera } from '../../types/LiveCamera';

/** A panel that is dragged, or on which another one is dropped: its group, its number there, and what it shows. */
export type PanelDragItem = PanelSlot & Partial<LiveCamera>;
