import { Fragment } from 'react';
import { getOptionId, type Option } from '../../types/Option';
import { TextButton } from '../buttons/TextButton';
import { Dialog } from '../components/Dialog';
import { walkRows } from '../components/menus/walkRows';
import { useFirstRows } from '../components/useFirstRows';
import { PageSectionSelectDialogItem } from './PageSectionSelectDialogItem';
import type { RenderOption } from './RenderOption';

type PageSectionSelectDialogProps<Entry extends Option> = {
  /** Translated or not. */
  name: string;
  options: readonly Entry[];
  /** The key of the chosen option. */
  value?: Entry['key'];
  renderOption?: RenderOption<Entry>;
  onChoose?: (key: Entry['key']) => void;
  /** The dialog is to end, with this key: the one that was tapped, else `value`. */
  onDismiss: (key: Entry['key'] | undefined) => void;
};

const renderDisplay = <Entry extends Option>(
  { key, display }: Entry,
  isSelected: boolean,
  choose: (key: Entry['key']) => void,
) => <PageSectionSelectDialogItem description={display} value={key} isSelected={isSelected} onTap={choose} />;

/** Lets one option of a list be chosen. One tap chooses and closes. */
export function PageSectionSelectDialog<Entry extends Option>({
  name,
  options,
  value,
  renderOption = renderDisplay,
  onChoose,
  onDismiss,
}: PageSectionSelectDialogProps<Entry>) {
  const rows = useFirstRows(options);
  const cancel = () => onDismiss(value);
  const choose = (key: Entry['key']) => {
    onChoose?.(key);
    onDismiss(key);
  };
  return (
    <Dialog
      title={KZ._(name)}
      onRequestClose={cancel}
      buttons={() => <TextButton onTap={cancel}>{KZ._('Cancel')}</TextButton>}
    >
      <div
        role="radiogroup"
        aria-label={KZ._(name)}
        onKeyDown={(event) => event.key !== 'Tab' && walkRows(event)}
      >
        {rows.map((option) => (
          <Fragment key={getOptionId(option)}>{renderOption(option, option.key === value, choose)}</Fragment>
        ))}
      </div>
    </Dialog>
  );
}
