import { SplitPage } from '../../../common/components/page/SplitPage';
import { PageTypes } from '../../../libs/PageTypes';
import { ServersPane } from '../list/ServersPane';
import { useTarget } from '../useTarget';
import { ConfigurationSection } from './ConfigurationSection';
import { InformationSection } from './InformationSection';
import { ServerDetailsToolbar } from './ServerDetailsToolbar';

/** Everything about one recorder, or about a web service without any. */
export function ServerDetailsPage() {
  const target = useTarget(PageTypes.serverDetails);
  return (
    <SplitPage
      pageName="server-details-page"
      header={<ServerDetailsToolbar server={target?.server} />}
      list={<ServersPane selectedKey={target?.key} />}
      contentKey={target?.key}
    >
      {target && (
        <>
          <ConfigurationSection server={target.server} />
          <InformationSection server={target.server} />
        </>
      )}
    </SplitPage>
  );
}
