import type { PlayerHandle } from '@brinmoor/renderer';
import { createContext, type RefObject } from 'react';

/** The player over which an overlay lies. */
export const PlayerContext = createContext<RefObject<PlayerHandle | null>>({ current: null });
