/** Which buttons the message dialog has. */
export const MessageDialogTypes = {
  OK: 0,
  OK_CANCEL: 1,
  YES_NO: 2,
  /** Two buttons with texts of the caller's own; one "OK" when either text is missing. */
  CUSTOM: 3,
} as const;

export type MessageDialogType = (typeof MessageDialogTypes)[keyof typeof MessageDialogTypes];

/** A message that the user acknowledges or answers. All texts are translated by the caller. */
export type MessageDialogData = {
  /** Questions need none. */
  title?: string;
  message: string;
  /** One "OK" when it is absent. */
  type?: MessageDialogType;
  onOK?: (data: unknown) => void;
  /** Also called when the dialog is closed without a button. */
  onCancel?: (data: unknown) => void;
  /** Handed to whichever of the two is called. */
  data?: unknown;
  customOkButtonText?: string;
  customCancelButtonText?: string;
  /** Lines to choose from, in place of the button that agrees. The message is the question above them. */
  choices?: readonly MessageChoice[];
  /** Otherwise the message goes when the page changes. */
  outlivesPage?: boolean;
};

export type MessageChoice = { text: string; onChoose: () => void };
