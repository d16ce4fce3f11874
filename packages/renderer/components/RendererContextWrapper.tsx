import { type ReactNode, useMemo, useState } from 'react';
import type { EngineId } from '../engines/Engine';
import type { Source } from '../Source';
import { type Settings, SettingsContext } from './contexts';
import { useLatest } from './useLatest';

export type RendererContextWrapperProps = {
  /** Candidates that none of these can play are left out. */
  playbackEngines: readonly EngineId[];
  /** Chooses what a player plays, for a rendering surface of this size in pixels. */
  onSelectSource(sources: Source[], width: number, height: number): Source | null | undefined;
  /** Is told every change of state with the candidate's kind and engine, and never an address. */
  logger?: { debug(text: string): void };
  children?: ReactNode;
};

/** Stands around all players, and says how they choose among their candidates. */
export function RendererContextWrapper({
  playbackEngines,
  children,
  ...callbacks
}: RendererContextWrapperProps) {
  const latest = useLatest(callbacks);
  // A new list of the same engines is no reason to start every player anew.
  const [engines, setEngines] = useState(playbackEngines);
  if (engines.join() !== playbackEngines.join()) setEngines(playbackEngines);

  const settings = useMemo(
    (): Settings => ({
      playbackEngines: engines,
      selectSource: (...choice) => latest.current.onSelectSource(...choice),
      log: (text) => latest.current.logger?.debug(text),
    }),
    [engines, latest],
  );
  return <SettingsContext value={settings}>{children}</SettingsContext>;
}
