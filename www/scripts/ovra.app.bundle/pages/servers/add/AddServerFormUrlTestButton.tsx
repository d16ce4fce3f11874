/*
 * Draws one button for both starting and cancelling a test: the handler stays the same, while
 * label and icon follow `searching`.
 */
import { FilledButton } from '../../../common/buttons/FilledButton';
import { Icon } from '../../../common/icons/Icon';
import { Icons } from '../../../common/icons/Icons';
import { type UrlTestButtonProps, useAddressTest } from './useAddressTest';

/** Tests the address, or cancels the test that is running. */
export function AddServerFormUrlTestButton(props: UrlTestButtonProps) {
  // Without a word on `disabled` the button can't be used; callers have to enable it explicitly.
  const { searching, disabled = true, ref } = props;
  const toggleTest = useAddressTest(props);
  const label = searching ? KZ._('Cancel') : KZ._('Search');
  return (
    <FilledButton ref={ref} label={label} disabled={disabled} onTap={toggleTest}>
      <Icon icon={searching ? Icons.cancel : Icons.search} />
    </FilledButton>
  );
}
