import type { ReactNode } from 'react';

/** Something that is drawn above the page: a dialog, a menu. */
export type ModalData = ModalContent & {
  /** A modal with a higher number is drawn above. */
  stacking: number;
};

export type ModalContent = {
  id: string;
  /** The properties of the component that owns the modal; its children are what is drawn. */
  props: { children?: ReactNode };
  /** Where the modal is placed, unless it decides itself. */
  anchor?: Element;
};
