import { localization } from './localization';
import { OemContent as brand } from './ovra.app.bundle/libs/OemContent';

declare global {
  /** Every text that is shown goes through `KZ._`. */
  var KZ: typeof localization;
  var OemContent: typeof brand;
}

// Import this module before any other of the application: they use both names without an import.
globalThis.KZ = localization;
globalThis.OemContent = brand;
