import { FilledButton } from '../../../common/buttons/FilledButton';
import { TextButton } from '../../../common/buttons/TextButton';
import { Icon } from '../../../common/icons/Icon';
import { Icons } from '../../../common/icons/Icons';
import styles from './ServerAddForm.module.css';
import { type UrlTestButtonProps, useAddressTest } from './useAddressTest';

/** Tests the address. While the test runs, it has a second button under it, and either cancels. */
export function ServerAddFormUrlTestButton(props: UrlTestButtonProps) {
  const { searching, disabled = true, ref } = props;
  const toggleTest = useAddressTest(props);
  return (
    <>
      <FilledButton ref={ref} disabled={disabled} onTap={toggleTest}>
        {searching ? KZ._('PLEASE WAIT') : KZ._('NEXT')}
        {!searching && <Icon icon={Icons.arrowRight} className={styles.arrow} />}
      </FilledButton>
      {searching && (
        <TextButton className={styles.otherWay} onTap={toggleTest}>
          {KZ._('CANCEL')}
        </TextButton>
      )}
    </>
  );
}
