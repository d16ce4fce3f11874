import { useContext, useEffect } from 'react';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import { getFetchProgress, type MissingProgress } from '../../stores/aggregators/fetchProgress';
import { askOnceMore, type ListCall } from '../../utils/askOnceMore';
import { openServersPage } from '../../utils/openServersPage';
import { TextButton } from '../buttons/TextButton';
import { BusySpinner } from '../icons/BusySpinner';
import { DefaultEmptyList } from './DefaultEmptyList';
import { ListId } from './ListId';
import { useListState } from './listState';
import styles from './NoItems.module.css';

type NoItemsProps = {
  /** The call that fetches the items of a recorder. */
  call: ListCall;
  /** What to say when there is really nothing; untranslated, as the body. */
  header?: string;
  body?: string;
};

/** Stands in place of rows: the items are loading, loading them has failed, or there are none. */
export function NoItems({ call, header, body }: NoItemsProps) {
  const { selection, filterText } = useListState(useContext(ListId));
  const progress = useStores(() => getFetchProgress(call, selection));
  useEffect(() => askOnceMore(call), [call]);
  if (progress.state === 'loading') return <LoadingItems />;
  // With a filter text, what others have sent may well be all there is to find.
  if (progress.state === 'complete' || (filterText && progress.isPartial)) {
    return <DefaultEmptyList header={header} body={body} />;
  }
  return <MissingItems {...progress} />;
}

export const LoadingItems = () => (
  <div className={styles.loading} role="status" data-count-unknown>
    <BusySpinner />
    {KZ._('Loading…')}
  </div>
);

/** What stands there when nothing has come from some recorders and web services. */
export const MissingItems = ({ state, names }: Pick<MissingProgress, 'state' | 'names'>) => (
  <div data-count-unknown>
    <DefaultEmptyList
      header={state === 'failed' ? KZ.N_('Loading has failed') : KZ.N_('Not Connected')}
      body={formatString(KZ._('Nothing has come from {0}.'), [names.join(', ')])}
    >
      <TextButton onTap={openServersPage}>{KZ._('Manage Servers')}</TextButton>
    </DefaultEmptyList>
  </div>
);
