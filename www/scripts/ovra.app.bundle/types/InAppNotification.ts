/** A card at the top of the screen about something that has just arrived. All texts are translated by the caller. */
export type InAppNotification = {
  /** A newer card of the same id takes the place of the older one. */
  id: string;
  /** What it is about, where several cards may be about the same. */
  topic?: string;
  header: string;
  content: string;
  buttons?: readonly InAppNotificationButton[];
  /** After how many milliseconds it goes by itself. Without one it stays until the user ends it. */
  timeout?: number;
  /** Its time begins anew with each new one. The queue gives it one that has none. */
  turn?: symbol;
  /** Called when it has gone by itself. */
  onTimeout?: () => void;
  /** `always`: whatever arrives is shown before it. `toNews`: while it waits, all others are that aren't as old. */
  givesWay?: 'always' | 'toNews';
};

export type InAppNotificationButton = {
  content: string;
  disabled?: boolean;
  closeOnTap?: boolean;
  onTap?: (dismiss: () => void) => void;
};
