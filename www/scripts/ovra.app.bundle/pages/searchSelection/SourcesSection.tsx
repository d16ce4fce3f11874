/*
 * Shows the chosen cameras and audio devices in two groups, each leading to the page on which it
 * is chosen, with the choice of the preferred source below. While nothing at all is chosen, a
 * button for picking cameras is added as the next step.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import { FilledButton } from '../../common/buttons/FilledButton';
import { PageSection } from '../../common/pageSections/PageSection';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { PreferredSourceSelector } from './PreferredSourceSelector';
import { SourceSelections } from './SourceSelections';
import styles from './SourcesSection.module.css';

const pickCameras = () => ApplicationActions.changePage(PageTypes.searchCameras);
const pickAudioDevice = () => ApplicationActions.changePage(PageTypes.searchAudioDevices);

/** What is to be searched. */
export function SourcesSection() {
  // Both groups are filtered from this one list. A single audio device is therefore enough to hide
  // the button, though the camera group still shows its placeholder.
  const items = useStores(SearchSelectionStore.getChosen);
  return (
    <PageSection header={KZ.N_('Sources')}>
      <SourceSelections
        title={KZ.N_('Cameras')}
        items={items.filter(({ itemType }) => itemType === 'camera')}
        placeholder={KZ._('No cameras selected')}
        onTap={pickCameras}
      />
      <SourceSelections
        title={KZ.N_('Audio Devices')}
        items={items.filter(({ itemType }) => itemType === 'audio')}
        placeholder={KZ._('No audio devices selected')}
        onTap={pickAudioDevice}
      />
      {items.length === 0 && (
        <div className={styles.nextStep}>
          <FilledButton onTap={pickCameras}>{KZ._('Select Cameras')}</FilledButton>
        </div>
      )}
      <PreferredSourceSelector />
    </PageSection>
  );
}
