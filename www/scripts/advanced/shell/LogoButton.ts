/*
 * Turns a click on the given container into a `displayAboutDialog` message, keeping no state.
 */
import { publish } from '../core/bus';
import { type ContainerConfig, elementOf } from '../core/elements';

/** Opens the about box. */
export class LogoButton {
  constructor({ container }: ContainerConfig) {
    elementOf(container).addEventListener('click', () => publish('displayAboutDialog'));
  }
}
