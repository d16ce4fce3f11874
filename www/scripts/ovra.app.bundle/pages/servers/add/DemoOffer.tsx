import { TextButton } from '../../../common/buttons/TextButton';
import { OemContent } from '../../../libs/OemContent';
import { useStores } from '../../../libs/useStores';
import ServiceStore from '../../../stores/ServiceStore';
import { addressError } from './addresses';
import styles from './ServerAddForm.module.css';

const isNew = (url: string) => url !== '' && !addressError(url, ServiceStore.getServices());

/** Spares a developer the typing of the addresses at which `npm start` has put web services, until they are added. */
export function DemoOffer({ onAccept }: { onAccept: (url: string) => void }) {
  const { url, largerUrl } = OemContent.demo;
  const offers = useStores(() => ({ small: isNew(url), larger: isNew(largerUrl) }));
  return (
    <div className={styles.offer}>
      {offers.small && <TextButton onTap={() => onAccept(url)}>{KZ._('Try the demo')}</TextButton>}
      {offers.larger && (
        <TextButton onTap={() => onAccept(largerUrl)}>{KZ._('Try a larger demo')}</TextButton>
      )}
    </div>
  );
}
