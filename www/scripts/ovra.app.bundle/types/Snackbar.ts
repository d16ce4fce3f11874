/** A short message at the bottom of the screen. All texts are translated by the caller. */
export type SnackbarData = {
  /** For whoever may take it back. */
  id?: string;
  message: string;
  /** What it is about, where only the latest news of that counts. */
  topic?: string;
  /** How long it stays, in milliseconds. */
  timeout?: number;
  /** Called when it goes because its time is up, not when the button ends it. */
  timeoutCallback?: () => void;
  button?: { text: string; callback: () => void };
};

export type Snackbar = SnackbarData & { id: string; timeout: number };
