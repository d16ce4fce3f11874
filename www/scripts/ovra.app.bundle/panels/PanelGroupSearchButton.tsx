import { useState } from 'react';
import { TextButton } from '../common/buttons/TextButton';
import { DurationSelectionMenu } from '../common/components/DurationSelectionMenu';
import { useStores } from '../libs/useStores';
import { may } from '../stores/aggregators/may';
import PanelStore from '../stores/PanelStore';
import { searchDurations, searchLast } from '../utils/search/quickSearch';
import { setUpSearch } from '../utils/search/setUpSearch';

/** Searches what the cameras of a panel group have recorded in the last minutes, or leads to where that is set up. Not there for those who may not. */
export function PanelGroupSearchButton({ panelGroupId }: { panelGroupId: string }) {
  const [isMenuShown, setIsMenuShown] = useState(false);
  const getItems = () => PanelStore.getCamerasArray(panelGroupId).filter((camera) => may('search', camera));
  const canSearch = useStores(() => getItems().length > 0);
  const customize = () => {
    setIsMenuShown(false);
    setUpSearch(getItems());
  };
  if (!canSearch) return null;
  return (
    <>
      <TextButton onTap={() => setIsMenuShown(true)} aria-haspopup="menu">
        {KZ._('Search')}
      </TextButton>
      {isMenuShown && (
        <DurationSelectionMenu
          label={KZ._('Search')}
          durations={searchDurations}
          position="top-right"
          positionAutoAdjust
          onSelect={(duration) => searchLast(duration, getItems())}
          onCustomSelect={customize}
          onDismiss={() => setIsMenuShown(false)}
        />
      )}
    </>
  );
}
