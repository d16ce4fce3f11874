import { isValidElement, type ReactElement, type ReactNode, useLayoutEffect, useRef } from 'react';
import { classNames } from '../../../libs/classNames';
import { DeviceUtils } from '../../../libs/DeviceUtils';
import { PanelGroupTypes } from '../../../libs/PanelGroupTypes';
import { useStores } from '../../../libs/useStores';
import { useVisibleArea } from '../../../modals/useVisibleArea';
import ApplicationStore from '../../../stores/ApplicationStore';
import PanelStore from '../../../stores/PanelStore';
import UiStateStore from '../../../stores/UiStateStore';
import styles from './BasePage.module.css';
import { Footer } from './Footer';
import { Header } from './Header';
import { useDrawerSwipe } from './useDrawerSwipe';
import { useFocusMenuBar } from './useFocusMenuBar';
import { watchPageSize } from './watchPageSize';

export type BasePageProps = {
  children: ReactNode;
  /** Normally a tool bar. That of the live page has the properties `groupId` and, while a camera is in focus, `focusSlot`. */
  header?: ReactNode;
  footer?: ReactElement;
  /** Style sheets of pages can select on it: `[data-page='live']`. */
  pageName?: string;
  /** Set where a swipe to the right must not open the navigation drawer. */
  disableSwipe?: boolean;
  className?: string;
};

/** The frame of every page: a tool bar, the content, which takes all the room that is left, and a footer. */
export function BasePage({
  children,
  header,
  footer,
  pageName,
  disableSwipe = false,
  className,
}: BasePageProps) {
  const page = useRef<HTMLDivElement>(null);
  const bar = useRef<HTMLElement>(null);
  const content = useRef<HTMLElement>(null);
  const { fullscreen, isLandscape, isScrollView } = useStores(
    [UiStateStore, ApplicationStore, PanelStore],
    () => ({
      fullscreen: UiStateStore.getFullScreen(),
      isLandscape: ApplicationStore.isLandscape(),
      isScrollView: PanelStore.isScrollView(),
    }),
  );
  const isFocusView = isLandscape && DeviceUtils.isDevice() && steersFocusedCamera(header);
  /** The camera in focus gets the whole height, and the tool bar comes over it when it is called. */
  const isHeaderOverContent = isFocusView && isScrollView;
  const [isMenuBarShown, toggleMenuBar] = useFocusMenuBar();
  const bindSwipe = useDrawerSwipe(!disableSwipe && !isHeaderOverContent);

  useVisibleArea(page);
  useLayoutEffect(() => {
    const getHeightOfCover = () => (isHeaderOverContent && bar.current?.offsetHeight) || 0;
    return content.current ? watchPageSize(content.current, getHeightOfCover) : undefined;
  }, [isHeaderOverContent]);

  const isHeaderShown = Boolean(header) && !fullscreen;
  return (
    <div
      {...bindSwipe()}
      ref={page}
      className={classNames(styles.page, className)}
      data-page={pageName}
      data-focus={isFocusView || undefined}
    >
      {isHeaderShown && (
        <Header
          ref={bar}
          className={styles.bar}
          data-over-content={isHeaderOverContent || undefined}
          data-shown={isMenuBarShown || undefined}
        >
          {header}
        </Header>
      )}
      <main
        ref={content}
        className={styles.content}
        onTouchEnd={isHeaderOverContent ? toggleMenuBar : undefined}
      >
        <div className={styles.room}>{children}</div>
      </main>
      {footer && <Footer className={styles.bar}>{footer}</Footer>}
    </div>
  );
}

/** Whether a header is the live page's, with one of its cameras in focus. */
function steersFocusedCamera(header: ReactNode): boolean {
  if (!isValidElement<{ groupId?: unknown; focusSlot?: unknown }>(header)) return false;
  const { groupId, focusSlot } = header.props;
  return groupId === PanelGroupTypes.live && focusSlot !== undefined;
}
