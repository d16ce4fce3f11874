import { useState } from 'react';
import { getOptionId, type Option } from '../../types/Option';
import { TextButton } from '../buttons/TextButton';
import { Dialog } from '../components/Dialog';
import { useFirstRows } from '../components/useFirstRows';
import { PageSectionMultiSelectDialogItem } from './PageSectionMultiSelectDialogItem';

type PageSectionMultiSelectDialogProps<Key extends string | number> = {
  /** Translated or not. */
  name?: string;
  options: readonly Option<Key>[];
  /** The keys that are chosen at first. */
  selectedOptions?: readonly Key[];
  /** The dialog is to end: with the chosen keys in the order in which they were chosen, or without a result. */
  onDismiss: (keys?: Key[]) => void;
};

/** Lets several options of a list be chosen. */
export function PageSectionMultiSelectDialog<Key extends string | number>({
  name = '',
  options,
  selectedOptions = [],
  onDismiss,
}: PageSectionMultiSelectDialogProps<Key>) {
  const [chosen, setChosen] = useState([...selectedOptions]);
  const rows = useFirstRows(options);
  const flip = (flipped: Key) =>
    setChosen(chosen.includes(flipped) ? chosen.filter((key) => key !== flipped) : [...chosen, flipped]);
  return (
    <Dialog
      title={KZ._(name)}
      onRequestClose={() => onDismiss()}
      buttons={() => (
        <>
          <TextButton onTap={() => onDismiss()}>{KZ._('Cancel')}</TextButton>
          <TextButton onTap={() => onDismiss(chosen)}>{KZ._('OK')}</TextButton>
        </>
      )}
    >
      {rows.map((option) => (
        <PageSectionMultiSelectDialogItem
          key={getOptionId(option)}
          description={option.display}
          value={option.key}
          isSelected={chosen.includes(option.key)}
          onTap={flip}
        />
      ))}
    </Dialog>
  );
}
