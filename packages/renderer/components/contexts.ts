import { createContext } from 'react';
import type { EngineId } from '../engines/Engine';
import type { Group } from '../groups/Group';
import { LiveGroup } from '../groups/LiveGroup';
import type { SelectSource } from '../playback/Choice';

export type Settings = {
  playbackEngines: readonly EngineId[];
  selectSource: SelectSource;
  log(text: string): void;
};

export const SettingsContext = createContext<Settings | undefined>(undefined);

/** By context and not by place in the document, so that a player finds its group through a portal too. */
export const GroupContext = createContext<Group>(new LiveGroup());
