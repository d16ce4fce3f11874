/*
 * Keeps a draft of the chosen items in the page and writes it to SearchSelectionStore only on
 * approval. Taps in the list pass through decideCameraTap, whose verdict is carried out on the
 * draft or put to the user in a dialog. The bar at the foot applies, reverts or clears the draft.
 * Whoever leaves with a draft that differs from the store is offered to apply it after all, by the
 * same function that "Apply" uses.
 */
import { xorWith } from 'es-toolkit';
import { useCallback, useState } from 'react';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { AppBar } from '../../common/appbar/AppBar';
import { AppBarItem } from '../../common/appbar/AppBarItem';
import { Page } from '../../common/components/page/Page';
import { Icons } from '../../common/icons/Icons';
import { useListState } from '../../common/list/listState';
import { useUnsavedChanges } from '../../common/useUnsavedChanges';
import { ListTypes } from '../../libs/ListTypes';
import { PageTypes } from '../../libs/PageTypes';
import { maxSearchPanelCount, maxSearchPanelCountNotification } from '../../libs/search/SearchUtils';
import { isSame, useStores } from '../../libs/useStores';
import { CamerasList } from '../../lists/cameras/CamerasList';
import { filterCameras } from '../../lists/cameras/cameraRows';
import { getCameras } from '../../lists/cameras/cameraSelections';
import { findListedItem } from '../../stores/aggregators/listedItems';
import { onlyAllowed } from '../../stores/aggregators/may';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import type { Camera } from '../../types/Camera';
import { MessageDialogTypes } from '../../types/MessageDialog';
import { isCamera, isSameItem, type KeptItem, keepItem } from '../../types/SearchItem';
import { withdrawUnsaved } from '../../utils/tellUnsaved';
import { decideCameraTap } from './decideCameraTap';
import { SearchCamerasToolbar } from './SearchCamerasToolbar';

/**
 * The toolbar, the list, the list state and "Clear" must share this id, or "Clear" would go by
 * another filter than the one on screen.
 */
const LIST_ID = 'searchSelection-page-list';
const TYPES = [KZWEB2.Camera, ArchiveCamera];

/** What has no video now may have had some when it matters. */
const isItemDisabled = () => false;

/** Lets the user choose the cameras of a search. Only the button at the foot settles the choice. */
export function SearchCamerasPage() {
  // Read once when the page is first drawn. Later changes in the store don't move it, so "Revert"
  // goes back to what was chosen then.
  const [initial] = useState(SearchSelectionStore.getChosen);
  const [chosen, setChosen] = useState(initial);
  const { filterText, selection } = useListState(LIST_ID);
  // Finds the listed camera for each chosen item. An item that isn't found gets no tick but stays
  // in the draft. The array is new on each call, hence the comparison by isSame.
  const selectedCameras = useStores(
    () => chosen.flatMap((item) => findListedItem(item) ?? []).filter(isCamera),
    isSame,
  );
  // Compares the arrays themselves, not their content. Ticking a camera and unticking it again
  // still counts as a change, while "Revert" puts back the very same array and ends it.
  const isChanged = chosen !== initial;

  const handleItemTap = useCallback(
    (camera: Camera, _isDisabled: boolean, isSelected: boolean) => {
      switch (decideCameraTap(chosen, camera, isSelected, maxSearchPanelCount())) {
        case 'remove':
          // Goes by marks and not by the key of the camera, since the tick may stand for a chosen
          // copy or stream of it.
          return setChosen(chosen.filter((item) => !marks(item, [camera])));
        case 'offerOtherRecorder':
          // After a Yes the camera is the whole draft, so audio of the former recorder goes too.
          return offerOtherRecorder(() => setChosen([camera]));
        case 'refuse':
          return ApplicationActions.showMessageDialog({ message: maxSearchPanelCountNotification() });
        case 'add':
          return setChosen([...chosen, camera]);
      }
    },
    [chosen],
  );
  const handleCamerasApprove = () => {
    SearchSelectionActions.setItems(chosen);
    // Takes back an offer left from an earlier visit, which could otherwise replace the choice
    // just applied.
    withdrawUnsaved();
    ApplicationActions.changePage(PageTypes.searchSelection);
  };
  // Whoever has begun a search meanwhile is led back to its set-up.
  useUnsavedChanges(() => (isChanged && !isInForce(chosen) ? handleCamerasApprove : undefined));
  // Offers nothing when the store already has the draft, as it does after "Apply" or after a
  // camera was ticked and unticked.
  const handleRevertTap = () => setChosen(initial);
  const handleRemoveSelections = () => {
    const shown = filterCameras(onlyAllowed('search', getCameras(LIST_ID)), filterText);
    const isNarrowed = filterText !== '' || selection !== ListTypes.all; // else what no list shows now goes too
    // With Camera 1 and Camera 2 chosen and the filter "camera 2", Camera 1 is left out and so
    // stays chosen.
    const isLeftOut = (item: KeptItem) => isNarrowed && !marks(item, shown);
    // Audio is chosen on a page of its own, so it stays here whatever the filter.
    setChosen(chosen.filter((item) => item.itemType === 'audio' || isLeftOut(item)));
  };

  const bar = (
    <AppBar
      primaryIcon={Icons.checkmark}
      primaryLabel={KZ._('Apply')}
      primaryDisabled={!isChanged}
      onPrimaryTap={handleCamerasApprove}
    >
      <AppBarItem icon={Icons.restore} label={KZ._('Revert')} disabled={!isChanged} onTap={handleRevertTap} />
      <AppBarItem
        icon={Icons.clearAll}
        label={KZ._('Clear')}
        disabled={chosen.length === 0}
        onTap={handleRemoveSelections}
      />
    </AppBar>
  );
  return (
    <Page pageName="searchSelection-page" header={<SearchCamerasToolbar id={LIST_ID} />} footer={bar}>
      <CamerasList
        id={LIST_ID}
        types={TYPES}
        selectedItems={selectedCameras}
        isItemDisabled={isItemDisabled}
        onItemTap={handleItemTap}
      />
    </Page>
  );
}

/**
 * True if draft and store have the same items in any order: xorWith returns those found on one
 * side only. The draft may hold whole cameras from taps, so keepItem first brings them into the
 * kept form.
 */
const isInForce = (chosen: readonly KeptItem[]) =>
  xorWith(chosen.map(keepItem), SearchSelectionStore.getChosen(), isSameItem).length === 0;

/** Whether the row of one of these cameras is ticked for an item: for the camera itself, a stream or a copy of it. */
function marks(item: KeptItem, cameras: readonly Camera[]): boolean {
  // An item that no longer has a listed counterpart is compared as it is, so it can still be
  // matched and removed.
  const listed = findListedItem(item) ?? item;
  return cameras.flatMap((camera) => [camera, ...camera.children]).some((shown) => isSameItem(listed, shown));
}

const offerOtherRecorder = (onOK: () => void) =>
  ApplicationActions.showMessageDialog({
    message: KZ._(
      'Searches can only be performed on items in the same server. Do you want to deselect all other items and select this one?',
    ),
    type: MessageDialogTypes.YES_NO,
    onOK,
  });
