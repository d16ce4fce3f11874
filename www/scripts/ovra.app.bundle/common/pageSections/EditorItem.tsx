import { type ReactNode, useState } from 'react';
import { PageSectionEditableItem } from './PageSectionEditableItem';
import type { SectionRowProps } from './PageSectionItem';

type EditorItemProps = SectionRowProps & {
  value: string;
  /** What the row shows of the value. */
  children: ReactNode;
  /** Draws the dialog in which the value is edited, and which calls `close` when it is to end. */
  drawEditor: (close: () => void) => ReactNode;
};

/** A row that opens a dialog to edit its value. Each opening starts from what the page holds at that moment. */
export function EditorItem({ drawEditor, ...item }: EditorItemProps) {
  const [isEditing, setIsEditing] = useState(false);
  return (
    <>
      <PageSectionEditableItem {...item} onTap={() => setIsEditing(true)} />
      {isEditing && drawEditor(() => setIsEditing(false))}
    </>
  );
}
