export type Size = { width: number; height: number };

/** The commands of WebDriver that are used, under the names that Firefox has for them. */
export type Command =
  | 'Navigate'
  | 'Refresh'
  | 'ExecuteScript'
  | 'ElementClick'
  | 'ElementClear'
  | 'ElementSendKeys'
  | 'SetWindowRect'
  | 'TakeScreenshot';

/** `id` names the element that a command is about. */
export type Fields = { id?: string; [name: string]: unknown };

/** A running browser with one window. */
export type Driver = {
  send<Result>(command: Command, fields?: Fields): Promise<Result>;
};

/** Milliseconds that a script may take: a measurement waits inside the page. */
const SCRIPT_TIME = 300_000;

/** The demo web service signs its own certificate. */
export const CAPABILITIES = { acceptInsecureCerts: true, timeouts: { script: SCRIPT_TIME } };
