import type * as KZWEB2 from '../../../api-v2';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { useStores } from '../../libs/useStores';
import ServiceStore from '../../stores/ServiceStore';

/** Stands in place of the events when there are none. @param service of the recorder that was searched, if there is one */
export function ErrorItem({ service }: { service?: KZWEB2.Service }) {
  const supported = useStores(
    () => service !== undefined && ServiceStore.apiMethodSupported(service, 'KZWEB2.Metadata.getFrameAtTime'),
  );
  return (
    <DefaultEmptyList
      header={KZ.N_('No available events')}
      body={
        supported
          ? KZ.N_('There are no events available for the current selection.')
          : KZ.N_('List search feature is not supported.  Please upgrade your web service(s).')
      }
    />
  );
}
