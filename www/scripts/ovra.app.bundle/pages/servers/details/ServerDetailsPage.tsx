import { BasePage } from '../../../common/components/page/BasePage';
import { Scrollbars } from '../../../common/components/Scrollbars';
import { PageTypes } from '../../../libs/PageTypes';
import { ServersPane } from '../list/ServersPane';
import { useTarget } from '../useTarget';
import { useWideScreen } from '../useWideScreen';
import { ConfigurationSection } from './ConfigurationSection';
import { InformationSection } from './InformationSection';
import styles from './ServerDetailsPage.module.css';
import { ServerDetailsToolbar } from './ServerDetailsToolbar';

/** Everything about one recorder, or about a web service without any. On a wide screen the list stays beside it. */
export function ServerDetailsPage() {
  const target = useTarget(PageTypes.serverDetails);
  const isWide = useWideScreen();
  return (
    <BasePage pageName="server-details-page" header={<ServerDetailsToolbar server={target?.server} />}>
      <div className={styles.split}>
        {isWide && (
          <div className={styles.list}>
            <ServersPane selectedKey={target?.key} />
          </div>
        )}
        <div className={styles.details}>
          {target && (
            <Scrollbars key={target.key} className={styles.scroller}>
              <ConfigurationSection server={target.server} />
              <InformationSection server={target.server} />
            </Scrollbars>
          )}
        </div>
      </div>
    </BasePage>
  );
}
