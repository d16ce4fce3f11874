import type { CallReference } from '../../stores/APIFetchStore';
import { DefaultEmptyList } from './DefaultEmptyList';

type NoItemsProps = {
  /** The call that fetches the items of a recorder. */
  call: CallReference;
  /** What to say when there is really nothing; untranslated, as the body. */
  header?: string;
  body?: string;
};

/** Stands in place of rows: the items are loading, loading them has failed, or there are none. */
export const NoItems = ({ call: _call, header, body }: NoItemsProps) => (
  <DefaultEmptyList header={header} body={body} />
);
