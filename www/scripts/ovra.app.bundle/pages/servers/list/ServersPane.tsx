import { Scrollbars } from '../../../common/components/Scrollbars';
import { DeviceUtils } from '../../../libs/device/DeviceUtils';
import { ServerAddButton } from './ServerAddButton';
import { ServersList } from './ServersList';
import styles from './ServersPane.module.css';
import { SERVER_LIST_ID } from './serverListId';

/** The list with its add button. A desktop browser has none: its page belongs to one web service. */
export function ServersPane({ selectedKey }: { selectedKey?: string }) {
  const canAdd = !DeviceUtils.isBrowser();
  return (
    <div className={styles.pane}>
      <Scrollbars className={styles.scroller}>
        <ServersList
          id={SERVER_LIST_ID}
          selectedKey={selectedKey}
          className={canAdd ? styles.aboveButton : undefined}
        />
      </Scrollbars>
      {canAdd && <ServerAddButton className={styles.add} />}
    </div>
  );
}
