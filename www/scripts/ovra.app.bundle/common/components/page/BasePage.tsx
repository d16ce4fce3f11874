import { isValidElement, type ReactElement, type ReactNode, useLayoutEffect, useRef } from 'react';
import { classNames } from '../../../libs/classNames';
import { DeviceUtils } from '../../../libs/device/DeviceUtils';
import { useStores } from '../../../libs/useStores';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import { useVisibleArea } from '../../../modals/useVisibleArea';
import ApplicationStore from '../../../stores/ApplicationStore';
import PanelStore from '../../../stores/PanelStore';
import UiStateStore from '../../../stores/UiStateStore';
import styles from './BasePage.module.css';
import { Footer } from './Footer';
import { Header } from './Header';
import { openDrawerBySwipe } from './openDrawerBySwipe';
import { useFocusMenuBar } from './useFocusMenuBar';
import { watchPageSize } from './watchPageSize';

export type BasePageProps = {
  children: ReactNode;
  /** Normally a tool bar. */
  header?: ReactNode;
  footer?: ReactElement;
  /** The panel group that the page shows. Without it, the frame takes both from the properties of its header. */
  groupId?: string;
  /** The slot of the camera in focus, while there is one. */
  focusSlot?: number;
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
  groupId,
  focusSlot,
  pageName,
  disableSwipe = false,
  className,
}: BasePageProps) {
  const page = useRef<HTMLDivElement>(null);
  const bar = useRef<HTMLElement>(null);
  const content = useRef<HTMLElement>(null);
  const { fullscreen, isLandscape, isScrollView } = useStores(() => ({
    fullscreen: UiStateStore.getFullScreen(),
    isLandscape: ApplicationStore.isLandscape(),
    isScrollView: PanelStore.isScrollView(),
  }));
  const focus = groupId === undefined ? readFocus(header) : { groupId, focusSlot };
  const isLiveCameraInFocus = focus.groupId === PanelGroupTypes.live && focus.focusSlot !== undefined;
  /** The camera in focus gets the whole height, and the tool bar comes over it when it is called. */
  const isHeaderOverContent = isLiveCameraInFocus && isScrollView && isLandscape && DeviceUtils.isDevice();
  const isMenuBarShown = useFocusMenuBar(content, isHeaderOverContent);
  const isSwiped = !disableSwipe && !isHeaderOverContent;

  useVisibleArea(page);
  useLayoutEffect(() => {
    const getHeightOfCover = () => (isHeaderOverContent && bar.current?.offsetHeight) || 0;
    return content.current ? watchPageSize(content.current, getHeightOfCover) : undefined;
  }, [isHeaderOverContent]);

  const isHeaderShown = Boolean(header) && !fullscreen;
  return (
    <div
      ref={page}
      className={classNames(styles.page, className)}
      data-page={pageName}
      data-video={focus.groupId !== undefined || undefined}
      onPointerDown={isSwiped ? openDrawerBySwipe : undefined}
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
      <main ref={content} className={styles.content}>
        <div className={styles.room}>{children}</div>
      </main>
      {footer && <Footer className={styles.bar}>{footer}</Footer>}
    </div>
  );
}

type Focus = Pick<BasePageProps, 'groupId' | 'focusSlot'>;

const readFocus = (header: ReactNode): Focus => (isValidElement<Focus>(header) ? header.props : {});
