import { type ContainerConfig, elementOf, type NodeConfig } from '../core/elements';
import { mode } from '../core/types';
import { loadOnEntry } from '../systems/loadOnEntry';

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
  loadOnEntry(mode.configuration, () => import('./configurationParts'), start);
}
