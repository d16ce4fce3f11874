import type { Item } from './arrangements';

/** The types are those of `associationType`. */
export type AssociatedItem = Item & {
  /** Clients may show how it stands, and not switch it. */
  statusOnly?: boolean;
};

/** What belongs with a camera, and the bar that shows it over the camera's picture. */
export type Association = {
  items: readonly AssociatedItem[];
  /** One of `overlayPosition`. */
  position: number;
  /** The bar comes only when somebody asks for it. */
  isHidden?: boolean;
  /** Black, unless told otherwise. */
  backgroundColor?: number;
  /** Of the background, in per cent; 50 unless told otherwise. */
  opacity?: number;
};
