import { useState } from 'react';
import { TextButton } from '../common/buttons/TextButton';
import { DurationSelectionMenu } from '../common/components/DurationSelectionMenu';
import PanelStore from '../stores/PanelStore';
import { setUpSearch } from '../utils/search/setUpSearch';
import { startSearch } from '../utils/search/startSearch';

/** In seconds. */
const searchDurations = [60, 300, 900, 1800];
const HOUR = 3_600_000;

/** Searches what the cameras of a panel group have recorded in the last minutes, or leads to where that is set up. */
export function PanelGroupSearchButton({ panelGroupId }: { panelGroupId: string }) {
  const [isMenuShown, setIsMenuShown] = useState(false);
  const getItems = () => PanelStore.getCamerasArray(panelGroupId);
  const search = (duration: number) => {
    const end = new Date();
    const start = new Date(end.getTime() - duration * 1000);
    startSearch({ items: getItems(), start, end, withoutCloud: true });
  };
  const customize = () => {
    setIsMenuShown(false);
    setUpSearch(getItems(), new Date(Date.now() - HOUR));
  };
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
          onSelect={search}
          onCustomSelect={customize}
          onDismiss={() => setIsMenuShown(false)}
        />
      )}
    </>
  );
}
