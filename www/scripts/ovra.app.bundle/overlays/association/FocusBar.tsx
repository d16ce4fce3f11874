/*
 * Joins the parts of the bar in focus: useBarItems supplies the items, useSlots splits them into
 * those on the bar and those in the overflow menu, and useBarVisibility decides whether the bar is
 * wanted. The open menu, the opened details, keyboard focus and touches together count as use,
 * which feeds into that decision. Where the page's tool bar lies over the picture, the tool bar
 * decides instead.
 */
import { useRef, useState } from 'react';
import * as KZWEB2 from '../../../api-v2';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import SettingsStore from '../../stores/SettingsStore';
import { AssociationBar } from './AssociationBar';
import { AssociationBarItem } from './AssociationBarItem';
import { AssociationDialog } from './AssociationDialog';
import { getActiveAssociations, getItemKey } from './barItems';
import { getEdge } from './edges';
import styles from './FocusBar.module.css';
import { OverflowButton } from './OverflowButton';
import { OverflowMenu } from './OverflowMenu';
import { useBarItems } from './useBarItems';
import { useBarVisibility } from './useBarVisibility';
import { usePanelTouches } from './usePanelTouches';
import { useSlots } from './useSlots';

type FocusBarProps = {
  association: KZWEB2.Association;
  panelGroup: string;
  /** Whether the association was known only after the panel had come into focus. */
  isLate: boolean;
};

/** All that belongs to the camera in focus, with its menu and the details of each. */
export function FocusBar({ association, panelGroup, isLate }: FocusBarProps) {
  // Spans the bar, its menu and the details, and tells usePanelTouches which element holds the
  // controls.
  const parts = useRef<HTMLDivElement>(null);
  const items = useBarItems(association, panelGroup);
  const hasNames = useStores(SettingsStore.getAssociationLabelsEnabled);
  const { bar, shown, overflow } = useSlots(association, items, items.length, hasNames);
  // A bar may hide only if its style isn't persistent and none of its items is active.
  const { mayHide, header } = useStores(() => ({
    mayHide:
      association.style !== KZWEB2.overlayStyle.persistent && getActiveAssociations(items).length === 0,
    header: getHeaderOverPicture(panelGroup),
  }));

  const [isMenuWanted, setIsMenuWanted] = useState(false);
  // Derived, so that the menu goes as soon as everything fits on the bar, without waiting for
  // anyone to close it.
  const isMenuOpen = isMenuWanted && overflow.length > 0;
  const [openedKey, setOpenedKey] = useState<string>();
  // Only the key is kept. The item is looked up on each render, so the details follow its latest
  // data and vanish once it has left the list.
  const opened = items.find(({ instance }) => getItemKey(instance) === openedKey);

  const [isFocused, setIsFocused] = useState(false);
  // With the menu open, this closes the menu and leaves the bar alone. `toggle` is declared
  // further down, so the callback must not be called during this render.
  const isTouched = usePanelTouches(parts, () => (isMenuOpen ? setIsMenuWanted(false) : toggle()));
  const isInUse = isMenuOpen || opened !== undefined || isFocused || isTouched;
  const [isWanted, toggle] = useBarVisibility({ mayHide, staysAtFirst: isLate, isInUse });
  const [wasShown, setWasShown] = useState(true);
  // Once the tool bar has hidden, the bar stays only while it was still shown and is in use. For
  // example, an open menu keeps it until the menu closes, and later use alone doesn't bring it
  // back.
  const isShown = header === 'none' ? isWanted : header === 'shown' || (wasShown && isInUse);
  // Setting state while rendering makes React render again at once. The comparison keeps that from
  // going on forever.
  if (isShown !== wasShown) setWasShown(isShown);

  const edge = getEdge(association);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only follows what happens to the controls inside
    <div
      ref={parts}
      className={styles.parts}
      onFocus={({ target }) => setIsFocused(target.matches(':focus-visible'))}
      onBlur={() => setIsFocused(false)}
      onTouchEnd={(event) => event.stopPropagation()} // the page would take it for a tap on the picture
    >
      <AssociationBar ref={bar} association={association} isShown={isShown}>
        {shown.map((item) => (
          <AssociationBarItem key={getItemKey(item.instance)} item={item} onOpen={setOpenedKey} />
        ))}
        {overflow.length > 0 && (
          <OverflowButton edge={edge} isMenuOpen={isMenuOpen} onTap={() => setIsMenuWanted(!isMenuOpen)} />
        )}
      </AssociationBar>
      {isMenuOpen && <OverflowMenu items={overflow} edge={edge} onClose={() => setIsMenuWanted(false)} />}
      {opened && <AssociationDialog item={opened} onDismiss={() => setOpenedKey(undefined)} />}
    </div>
  );
}

/** In the scroll view of a phone in landscape, the page's tool bar lies over the picture, and the bar goes with it. */
function getHeaderOverPicture(panelGroup: string): 'none' | 'shown' | 'hidden' {
  // All four must hold. Read inside useStores, so that turning the phone or changing the layout is
  // noticed.
  const isOverPicture =
    panelGroup === PanelGroupTypes.live &&
    DeviceUtils.isDevice() &&
    PanelStore.isScrollView() &&
    ApplicationStore.isLandscape();
  // Here the bar follows its own visibility rather than the tool bar's.
  if (!isOverPicture) return 'none';
  return PanelStore.getShowAssociationBar() ? 'shown' : 'hidden';
}
