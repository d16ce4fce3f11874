import type { ReactNode } from 'react';

/** Something that can be done about what a panel group shows. */
export type ActionMenuItemData = {
  icon: ReactNode;
  /** Translated by whoever makes the item. */
  title: string;
  /** What it is done to, such as the name of a device. */
  content?: string;
  /** The place in the menu, and which item it is: the next one of the same order replaces it. */
  order?: number;
  /** Unlike that of any other item. */
  id: string;
  /** It can't be done any more. */
  disabled?: boolean;
  /** A function where it changes with a store. */
  status?: string | (() => string);
  onPress?: () => void;
  /** Called exactly once for each `onPress`. */
  onPressUp?: () => void;
  onTap?: () => void;
};

export const ActionMenuItemOrders = {
  removeAudioPlayback: 0,
  startAudioCapture: 1,
  removeAudioCapture: 2,
  /** Items that come without an order get one above. */
  maximumPreDefinedValue: 1000,
} as const;

/** The ways to show the items. */
export const ActionMenuTypes = { none: 'none', rotary: 'rotary', list: 'list' } as const;

export type ActionMenuType = (typeof ActionMenuTypes)[keyof typeof ActionMenuTypes];
