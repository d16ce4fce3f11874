import { isComposing } from '@brinmoor/presses';
import { useId, useState } from 'react';
import { TextButton } from '../../../common/buttons/TextButton';
import { Dialog } from '../../../common/components/Dialog';
import { HelperText } from '../../../common/inputs/HelperText';
import { Input } from '../../../common/inputs/Input';
import ServiceStore from '../../../stores/ServiceStore';
import { addressError, blankError, isPartOfIp, lowerScheme } from '../add/addresses';

type PageSectionAddressEditDialogProps = {
  /** The one to begin with. */
  address: string;
  /** Whether it can be entered once more, as for a web service that has taken the place of another one. */
  canRepeat: boolean;
  onChange: (address: string) => void;
  onDismiss: () => void;
};

/** Lets the address of a web service be changed, to one that would do for a new web service. */
export function PageSectionAddressEditDialog({
  address,
  canRepeat,
  onChange,
  onDismiss,
}: PageSectionAddressEditDialogProps) {
  const helperId = useId();
  const [typed, setTyped] = useState(address);
  const isChanged = typed.trim() !== address.trim();
  const error = isChanged
    ? (blankError(typed) ?? addressError(typed, ServiceStore.getServices()))
    : undefined;
  const hasHost = typed.trim().replace(/^[^/]+:\/\//, '') !== '' && !isPartOfIp(typed);
  const canSave = (isChanged || canRepeat) && hasHost && !error;
  const save = () => {
    if (!canSave) return;
    onChange(typed.trim());
    onDismiss();
  };
  return (
    <Dialog
      title={KZ._('Edit Address')}
      onRequestClose={onDismiss}
      buttons={() => (
        <>
          <TextButton onTap={onDismiss}>{KZ._('Cancel')}</TextButton>
          <TextButton disabled={!canSave} onTap={save}>
            {KZ._('OK')}
          </TextButton>
        </>
      )}
    >
      <Input
        type="url"
        name="address"
        label={KZ._('Address')}
        value={typed}
        hasError={error !== undefined}
        autoFocus
        enterKeyHint="done"
        aria-describedby={helperId}
        onChange={(text) => setTyped(lowerScheme(text))}
        onKeyDown={(event) => {
          if (event.key === 'Enter' && !isComposing(event.nativeEvent)) save();
        }}
      />
      <HelperText id={helperId} description={error} hasError />
    </Dialog>
  );
}
