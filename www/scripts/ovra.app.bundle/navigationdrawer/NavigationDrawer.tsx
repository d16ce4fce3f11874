/*
 * Draws the main menu from the stores and turns what the user does into actions. Whether it is
 * shown, which page is current and which entries are permitted come from the stores, so opening
 * and closing mean sending an action and being drawn again. Taps on entries, in the header and
 * beside the panel, like a swipe to the left, all lead to `close`. While hidden, the drawer stays
 * mounted.
 */
import { useEffect, useRef } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import { Scrollbars } from '../common/components/Scrollbars';
import { HammerTapWrapper } from '../common/gestures/HammerTapWrapper';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { type PageType, PageTypes } from '../libs/PageTypes';
import { useStores } from '../libs/useStores';
import { useLayer } from '../modals/useLayer';
import ApplicationStore from '../stores/ApplicationStore';
import PermissionsStore from '../stores/PermissionsStore';
import { filterEntries } from './filterEntries';
import { NAV_STRUCTURE, type NavEntry } from './NAV_STRUCTURE';
import styles from './NavigationDrawer.module.css';
import { NavigationDrawerHeader } from './NavigationDrawerHeader';
import { NavigationDrawerItem } from './NavigationDrawerItem';
import { openDrawerAtEdge } from './openDrawerAtEdge';
import { openEntry } from './openEntry';

const close = () => ApplicationActions.showNavigationDrawer(false);

/** A change of page closes the drawer by itself, but the page asked for may be the one that is shown. */
function openPage(page: PageType): void {
  ApplicationActions.changePage(page);
  close();
}

function manageServers(): void {
  // Sent before the change of page, so that the flag is not late for the page that opens.
  ServerActions.setIsMenuButton(true);
  openPage(PageTypes.servers);
}

function onTapEntry(entry: NavEntry): void {
  // A heading opens no page, so no change of page would close the drawer; the next line does it in
  // any case.
  openEntry(entry);
  close();
}

/** The main menu, which slides in over every page. */
export function NavigationDrawer() {
  const dialog = useRef<HTMLDivElement>(null);
  const { isShown, currentPage, entries } = useStores(() => ({
    isShown: ApplicationStore.getNavigationDrawerState(),
    currentPage: ApplicationStore.getCurrentPageInfo().pageId,
    entries: filterEntries(NAV_STRUCTURE, PermissionsStore.getAppPermissions()),
  }));
  useLayer(dialog, { isOpen: isShown, level: 'drawer', onRequestClose: close });
  // What `openDrawerAtEdge` returns becomes the cleanup of the effect.
  useEffect(() => (DeviceUtils.isBrowser() ? openDrawerAtEdge() : undefined), []);

  // The playback page has no entry: it belongs to the search that has led there.
  const activePage = currentPage === PageTypes.search ? PageTypes.searchSelection : currentPage;
  // Calls itself for the children. An entry without a list passes `undefined` and becomes a
  // button, while a heading passes a list, even an empty one, and stays a heading.
  const drawEntry = (entry: NavEntry) => (
    <NavigationDrawerItem
      key={entry.page}
      id={entry.page}
      name={KZ._(entry.name)}
      icon={entry.icon}
      active={entry.page === activePage}
      onTap={() => onTapEntry(entry)}
    >
      {entry.children?.map(drawEntry)}
    </NavigationDrawerItem>
  );

  // The outer tap handler also closes the drawer on plain text, such as the number of servers.
  // `inert` keeps the hidden rows from focus and from screen readers.
  return (
    <HammerTapWrapper onTap={close} onSwipeLeft={close}>
      <div className={styles.overlay} inert={!isShown}>
        <div
          ref={dialog}
          className={styles.dialog}
          role="dialog"
          aria-label={KZ._('Main menu')}
          tabIndex={-1}
        >
          <div className={styles.panel}>
            <NavigationDrawerHeader
              onManageServers={manageServers}
              onShowAlerts={() => openPage(PageTypes.systemAlerts)}
            />
            <nav className={styles.entries}>
              <Scrollbars className={styles.scroller}>
                <ul>{entries.map(drawEntry)}</ul>
              </Scrollbars>
            </nav>
          </div>
          {/* A screen reader on a phone has no Escape key, and finds no veil to tap. */}
          <button
            type="button"
            className={styles.beside}
            aria-label={KZ._('Close')}
            data-no-hover
            onClick={close}
          />
        </div>
      </div>
    </HammerTapWrapper>
  );
}
