/*
 * Turns the cameras of a group into rows, and hands these to a list that reports which rows are
 * visible. From that report come the panels near the screen, those on it, and the place that is
 * stored for the next run. What the panels need reaches them through ScrollViewContext, not
 * through the rows. The list is scrolled from here in two cases: to the opening row, and to a
 * panel in focus that is no longer near.
 */
import { useMemo } from 'react';
import StatusActions from '../../actions/StatusActions';
import { Scrollbars } from '../../common/components/Scrollbars';
import { ListSelectionMenu } from '../../common/list/ListSelectionMenu';
import { ScrollViewList } from '../../common/list/ScrollViewList';
import { ListTypes } from '../../libs/ListTypes';
import { useStores } from '../../libs/useStores';
import { CamerasListErrorItem } from '../../lists/cameras/CamerasList';
import { getMenuSelections } from '../../lists/cameras/cameraSelections';
import PanelStore from '../../stores/PanelStore';
import { scrollViewPlace } from '../../utils/storage/scrollViewPlace';
import type { LivePanelsProps } from './LivePanelsProps';
import { findPlaceInList } from './scrollview/allCameras';
import { ScrollViewContext } from './scrollview/ScrollableMultiPanel';
import styles from './scrollview/ScrollView.module.css';
import { toRows } from './scrollview/scrollViewRows';
import { useAllCameras } from './scrollview/useAllCameras';
import { useOpeningRow } from './scrollview/useOpeningRow';
import { useVisiblePanels } from './scrollview/useVisiblePanels';

/** The live cameras in one long list, of which only those near the screen play. */
export function LiveScrollView({ id, expandedPanel, onPanelTap, onTapHold }: LivePanelsProps) {
  const cameras = useAllCameras(id);
  const rows = useMemo(() => toRows(cameras), [cameras]);
  const opening = useOpeningRow(id, rows);
  const selections = useStores(() => getMenuSelections('listCameras'));

  const { near, resting, follow } = useVisiblePanels(rows, (onScreen) => {
    const [first = 0] = onScreen;
    StatusActions.setStartIndex.defer(first);
    StatusActions.setVisiblePanels.defer(onScreen);
    // Until the list has moved to its opening row, it reports its top. Storing that would
    // overwrite the very place it is about to open.
    if (opening.isWaiting && first === 0) return;
    opening.end();
    if (cameras[first]) scrollViewPlace.write(cameras[first].key);
  });

  // A camera that joins gives the one in focus another number, which the group learns a moment later.
  const inFocus = useStores(() => findPlaceInList(cameras, PanelStore.getFocusCamera(id)));
  // The prop only tells that a panel is expanded; its number comes from the place of the camera in
  // the present list.
  const expanded = expandedPanel === undefined ? undefined : inFocus;
  const focusKey = expanded === undefined ? undefined : cameras[expanded]?.key;
  // Before the first report nothing is near, and any panel in focus would count as away.
  const isFocusAway = focusKey !== undefined && near.size > 0 && !near.has(focusKey);
  // A row can hold several panels, so the one that contains the index is looked for. It goes
  // before the opening row below.
  const focusRow = isFocusAway
    ? rows.findIndex(({ source }) => source.some(({ index }) => index === expanded))
    : undefined;

  // Kept as the same object until one of these values changes, since a new one would redraw all
  // panels that read the context.
  const state = useMemo(
    () => ({ id, expandedPanel: expanded, visibleItems: resting, onPanelTap, onTapHold }),
    [id, expanded, resting, onPanelTap, onTapHold],
  );
  const header = (
    <div className={styles.header} inert={expanded !== undefined}>
      <ListSelectionMenu id={id} listTypes={selections.filter(({ key }) => key !== ListTypes.live)} />
    </div>
  );
  return (
    <ScrollViewContext value={state}>
      <Scrollbars className={styles.area}>
        <ScrollViewList
          id={id}
          items={rows}
          header={header}
          noItems={
            <div className={styles.empty}>
              <CamerasListErrorItem total={cameras.length} />
            </div>
          }
          scrollIndex={focusRow ?? opening.row}
          scrollComplete={opening.end}
          onVisibleRowsChanged={follow}
        />
      </Scrollbars>
    </ScrollViewContext>
  );
}
