import { DialogLine, type DialogLineProps } from './DialogLine';

type ContextMenuItemProps = {
  /** Translated by the caller. */
  content: string;
} & Pick<DialogLineProps, 'disabled' | 'onTap'>;

/** A row of a context menu. */
export const ContextMenuItem = ({ content, disabled, onTap }: ContextMenuItemProps) => (
  <DialogLine disabled={disabled} onTap={onTap}>
    {content}
  </DialogLine>
);
