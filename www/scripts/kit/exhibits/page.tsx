/*
 * Shows the Page component with and without header and footer, with short and long content, inside
 * boxes styled by styles.phone. The last sample only links to the exhibit that fills the window;
 * its hash is the title of that exhibit, so the two texts have to change together. When the
 * exhibit is left, the page dimensions in the store are set back to zero.
 */
import { type ReactNode, useEffect } from 'react';
import { TextButton } from '../../ovra.app.bundle/common/buttons/TextButton';
import { Page } from '../../ovra.app.bundle/common/components/page/Page';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { MenuButton } from '../../ovra.app.bundle/header/MenuButton';
import { Toolbar } from '../../ovra.app.bundle/header/Toolbar';
import { ToolbarItem } from '../../ovra.app.bundle/header/ToolbarItem';
import { stateContainer } from '../../ovra.app.bundle/stores/container';
import { setPageDimensions } from '../../ovra.app.bundle/stores/container/common';
import { awkwardTexts } from '../awkwardTexts';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import styles from './page.module.css';

/**
 * Two samples share this element. That works because a React element is only a description: each
 * Page mounts a toolbar of its own. The items need keys since they are passed in arrays.
 */
const header = (
  <Toolbar
    left={[<MenuButton key="menu" />]}
    right={[<ToolbarItem key="search" icon={Icons.search} title="Search" />]}
    title="Cameras"
  />
);
const footer = <TextButton className={styles.footer}>Save</TextButton>;

/**
 * A count of 3 gives Camera 1 to Camera 3. The number makes each name unique within its list,
 * which is why the name can be the key.
 */
const Lines = ({ count }: { count: number }) => (
  <ul className={styles.lines}>
    {Array.from({ length: count }, (_, index) => `Camera ${index + 1}`).map((name) => (
      <li key={name}>{name}</li>
    ))}
  </ul>
);

const Phone = ({ children }: { children: ReactNode }) => <div className={styles.phone}>{children}</div>;

/** Menus stay inside the page, and none of these is one any more. */
const forgetPageSize = () =>
  void stateContainer.dispatch(setPageDimensions({ top: 0, left: 0, width: 0, height: 0 }));

function Show() {
  // The function is returned, not called, and so becomes the cleanup: nothing happens on mount,
  // and the reset runs on unmount. Calling it here instead would clear the dimensions while the
  // pages are still shown.
  useEffect(() => forgetPageSize, []);
  return (
    <>
      <Samples title="In a box of phone size">
        <Sample name="Short content">
          <Phone>
            <Page header={header}>
              <Lines count={3} />
            </Page>
          </Phone>
        </Sample>
        <Sample name="Long content and a footer">
          <Phone>
            <Page header={header} footer={footer}>
              <Lines count={40} />
            </Page>
          </Phone>
        </Sample>
        <Sample name="Without a header">
          <Phone>
            <Page footer={footer}>
              <Lines count={3} />
            </Page>
          </Phone>
        </Sample>
        <Sample name="Awkward texts">
          <Phone>
            <Page header={<Toolbar left={[<MenuButton key="menu" />]} title={awkwardTexts.endless} />}>
              <p className={styles.text}>{awkwardTexts.endless}</p>
            </Page>
          </Phone>
        </Sample>
      </Samples>
      <Samples title="In the whole window">
        <Sample name="To be tried on a phone">
          <a href="#Page in full size">Open a page in full size</a>
        </Sample>
      </Samples>
    </>
  );
}

/**
 * The function backToKit in pageInFullSize.tsx writes this title into the hash, so a new title has
 * to be entered there too.
 */
export default { title: 'Page', Show } satisfies Exhibit;
