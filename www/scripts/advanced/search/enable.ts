/**
 * Lets a button be pressed, or has its tool tip say why it can't.
 *
 * @param obstacle why it can't be pressed, if it can't
 */
export function enable(button: HTMLElement, name: string, obstacle: string | undefined): void {
  button.toggleAttribute('disabled', obstacle !== undefined);
  button.title = obstacle ? `${name} - ${obstacle}` : name;
}
