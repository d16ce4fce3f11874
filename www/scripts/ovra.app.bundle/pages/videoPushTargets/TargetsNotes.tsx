import type * as KZWEB2 from '../../../api-v2';
import { ListNote } from '../../common/list/ListNote';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import { follow } from '../../stores/aggregators/follow';
import VideoPushStore from '../../stores/VideoPushStore';
import { isTargetOf } from './canShow';

type TargetsNotesProps = { targets: readonly KZWEB2.VideoPushTarget[]; failed: readonly string[] };

/**
 * Says what the rows can't: what is wrong with that which is to be sent, and with the list itself.
 *
 * @param targets all that are listed; those of other web services can't be sent to
 * @param failed the names of web services from which an older list is shown
 */
export function TargetsNotes({ targets, failed }: TargetsNotesProps) {
  const note = useStores(() => {
    const offered = VideoPushStore.getTargetContent();
    if (!offered) return KZ._('The live page shows nothing that could be sent.');
    const { service, isPartial } = offered;
    if (!isPartial && targets.every((target) => isTargetOf(service, target))) return undefined;
    return formatString(KZ._('Only what belongs to {0} will be sent.'), [follow(service).name]);
  });
  const isForbidden = useStores(() => VideoPushStore.getTargetContent()?.isForbidden);
  return (
    <>
      {note && <ListNote>{note}</ListNote>}
      {isForbidden && <ListNote>{KZ._('What you may not send will be left out.')}</ListNote>}
      {failed.length > 0 && (
        <ListNote role="status">
          {formatString(KZ._('The targets of {0} could not be updated.'), [failed.join(', ')])}
        </ListNote>
      )}
    </>
  );
}
