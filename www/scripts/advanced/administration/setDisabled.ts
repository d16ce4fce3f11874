type Control = HTMLButtonElement | HTMLInputElement | HTMLSelectElement;

/** Doesn't touch a control that is as it should be, so that news which change nothing touch nothing. */
export function setDisabled(control: Control, isDisabled: boolean): void {
  if (control.disabled !== isDisabled) control.disabled = isDisabled;
}
