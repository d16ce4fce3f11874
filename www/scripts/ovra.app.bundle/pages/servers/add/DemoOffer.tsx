import { TextButton } from '../../../common/buttons/TextButton';
import { FormDescription } from '../../../common/FormDescription';
import { OemContent } from '../../../libs/OemContent';
import styles from './ServerAddForm.module.css';

/** Spares a developer the typing of the address at which `npm start` has put a web service. */
export const DemoOffer = ({ onAccept }: { onAccept: (url: string) => void }) => (
  <div className={styles.offer}>
    <TextButton className={styles.otherWay} onTap={() => onAccept(OemContent.demo.url)}>
      {KZ._('Try the demo')}
    </TextButton>
    <FormDescription>{OemContent.demo.url}</FormDescription>
  </div>
);
