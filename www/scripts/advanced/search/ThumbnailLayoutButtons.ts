import type { ContainerConfig } from '../core/elements';

/** The layouts that a search of thumbnails can have, in the tool bar. */
export class ThumbnailLayoutButtons {
  constructor(readonly config: ContainerConfig) {}
}
