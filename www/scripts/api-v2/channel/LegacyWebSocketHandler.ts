import type { Service } from '../Service';
import { LateHandler } from './LateHandler';

/** The subscription channel that asks again and again: the only one that web services have from version 9.6 on. */
export class LegacyWebSocketHandler extends LateHandler {
  readonly isLegacy = true;

  constructor(service: Service | null = null) {
    super(service);
  }

  /** There is nothing to open. */
  override init(callback?: ((event?: number) => void) | null): void {
    callback?.();
  }
}
