import { useContext } from 'react';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import type { CallReference } from '../../stores/APIFetchStore';
import {
  type FetchProgress,
  getFetchProgress,
  type MissingProgress,
} from '../../stores/aggregators/fetchProgress';
import { openServersPage } from '../../utils/openServersPage';
import { TextButton } from '../buttons/TextButton';
import { BusySpinner } from '../icons/BusySpinner';
import { DefaultEmptyList } from './DefaultEmptyList';
import { hideCount } from './hideCount';
import { ListId } from './ListId';
import { useListState } from './listState';
import styles from './NoItems.module.css';

type NoRowsProps = {
  /** How many rows there would be without a filter text. */
  total: number;
  /** What to say when there is really nothing; untranslated, as the body. */
  header?: string;
  body?: string;
};

type NoItemsProps = NoRowsProps & {
  /** The call that fetches the items of a recorder. */
  call: CallReference;
};

/** Stands in place of rows that every recorder is asked for. */
export function NoItems({ call, ...props }: NoItemsProps) {
  const { selection } = useListState(useContext(ListId));
  const progress = useStores(() => getFetchProgress(call, selection));
  return <NoRows progress={progress} {...props} />;
}

/** Stands in place of rows: they are loading, loading them has failed, or there are none. */
export function NoRows({ progress, total, header, body }: NoRowsProps & { progress: FetchProgress }) {
  if (progress.state === 'loading') return <LoadingItems />;
  // Whatever else is missing: here it is the filter text that leaves no row.
  if (progress.state === 'complete' || total > 0) return <DefaultEmptyList header={header} body={body} />;
  return <MissingItems {...progress} />;
}

export const LoadingItems = () => (
  <div className={styles.loading} role="status" ref={hideCount}>
    <BusySpinner />
    {KZ._('Loading…')}
  </div>
);

/** What stands there when nothing has come from some recorders and web services. */
export const MissingItems = ({ state, names }: MissingProgress) => (
  <div ref={hideCount}>
    <DefaultEmptyList
      header={state === 'failed' ? KZ.N_('Loading has failed') : KZ.N_('Not Connected')}
      body={formatString(KZ._('Nothing has come from {0}.'), [names.join(', ')])}
    >
      <TextButton onTap={openServersPage}>{KZ._('Manage Servers')}</TextButton>
    </DefaultEmptyList>
  </div>
);
