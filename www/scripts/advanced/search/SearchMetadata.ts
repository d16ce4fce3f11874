import type { ContainerConfig } from '../core/elements';

/** The bar below the panels that sets up a search and shows what it has found. */
export class SearchMetadata {
  constructor(readonly config: ContainerConfig) {}
}
