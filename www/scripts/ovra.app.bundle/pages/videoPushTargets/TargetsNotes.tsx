import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import VideoPushStore from '../../stores/VideoPushStore';
import styles from './TargetsNotes.module.css';

/**
 * Says what the rows can't: what is wrong with that which is to be sent, and with the list itself.
 *
 * @param failed the names of web services from which an older list is shown
 */
export function TargetsNotes({ failed }: { failed: readonly string[] }) {
  const note = useStores([VideoPushStore], () => {
    const offered = VideoPushStore.getTargetContent();
    if (!offered) return KZ._('The live page shows nothing that could be sent.');
    if (!offered.isPartial) return undefined;
    return formatString(KZ._('Only what belongs to {0} will be sent.'), [offered.service.name]);
  });
  return (
    <>
      {note && <p className={styles.note}>{note}</p>}
      {failed.length > 0 && (
        <p className={styles.note} role="status">
          {formatString(KZ._('The targets of {0} could not be updated.'), [failed.join(', ')])}
        </p>
      )}
    </>
  );
}
