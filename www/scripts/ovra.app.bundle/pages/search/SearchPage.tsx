import { BasePage } from '../../common/components/page/BasePage';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { SearchPanelGroup } from '../../panels/SearchPanelGroup';
import SearchStore from '../../stores/SearchStore';
import styles from './SearchPage.module.css';
import { SearchControls } from './searchcontrols/SearchControls';
import { SearchToolbar } from './toolbars/SearchToolbar';

const { search } = PanelGroupTypes;

/** Plays what a search has found. */
export function SearchPage() {
  const { metadata, start, end } = useStores([SearchStore], () => ({
    metadata: SearchStore.getMetadata(),
    start: SearchStore.getDisplayStart(),
    end: SearchStore.getDisplayEnd(),
  }));
  return (
    <BasePage pageName="search" header={<SearchToolbar />} disableSwipe>
      <div className={styles.content}>
        <div className={styles.panels}>
          {start && end && (
            <SearchPanelGroup id={search} range={{ start, end }} metadata={metadata ?? undefined} />
          )}
        </div>
        {metadata && <SearchControls metadata={metadata} />}
      </div>
    </BasePage>
  );
}
