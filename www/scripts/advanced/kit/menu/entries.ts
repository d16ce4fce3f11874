/** What a menu shows, from top to bottom. An owner makes the list anew for each opening. */
export type MenuEntries = readonly (MenuEntry | 'separator')[];

export type MenuEntry = {
  text: string;
  disabled?: boolean;
  /** Whether it has its check mark. An entry that never has one leaves this out. */
  checked?: boolean;
  /** Comes when the menu is closed again and the focus is where it was. */
  onChoose?: () => void;
  /** Another menu beside this entry, which then can't be chosen itself. */
  entries?: MenuEntries;
  /** Comes with true when the pointer or the focus reaches the entry or the menu beside it, and with false when it leaves. */
  onPoint?: (isPointed: boolean) => void;
};

/** Below an element, or at a point of the window. */
export type MenuPlace = HTMLElement | { readonly x: number; readonly y: number };

export type MenuOptions = {
  /** Tells screen readers what the menu is about. */
  label?: string;
  className?: string;
  /** Whether the menu closes when the mouse has been in it and leaves it. */
  hidesOnLeave?: boolean;
  /** Whether it was asked for with a key, and so begins with its first entry. */
  isByKeyboard?: boolean;
  /** Whether it stays when the mode changes, as what it belongs to does. */
  outlivesMode?: boolean;
  /** Comes once for each opening, before a chosen entry is told. */
  onHidden?: () => void;
};
