import { subscribe } from '../core/bus';
import { type ContainerConfig, elementOf, type NodeConfig } from '../core/elements';
import { mode } from '../core/types';
import { loadPersistently } from '../kit/loadLate';
import { state } from '../state/state';

type ConfigurationParts = typeof import('./configurationParts');

/** The tree of administration pages, in the left column. */
export class ConfigList {
  constructor(config: NodeConfig) {
    onFirstConfiguration(({ ConfigTree }) => new ConfigTree(config));
  }
}

/** The place of these pages. */
export class ConfigPlace {
  constructor(config: ContainerConfig) {
    elementOf(config.container).classList.add('hide');
    onFirstConfiguration(({ SystemsPanel }) => new SystemsPanel(config));
  }
}

function onFirstConfiguration(start: (parts: ConfigurationParts) => void): void {
  let isLoading = false;
  const ending = new AbortController();
  const isEntered = () => state.modes.main === mode.configuration;
  const load = async () => {
    if (!isEntered() || isLoading) return;
    isLoading = true;
    const parts = await loadPersistently(() => import('./configurationParts'), isEntered);
    isLoading = false;
    if (!parts) return;
    ending.abort();
    start(parts);
  };
  subscribe('modeChange', load, ending.signal);
}
