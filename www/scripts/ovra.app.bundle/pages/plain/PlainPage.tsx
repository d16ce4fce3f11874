import { Page } from '../../common/components/page/Page';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';
import styles from './PlainPage.module.css';

/** Stands in for a page that is not built yet: its untranslated title, and the way to the menu. */
export const PlainPage = ({ title = '' }: { title?: string }) => (
  <Page pageName="plain" header={<Toolbar left={[<MenuButton key="menu" />]} title={KZ._(title)} />}>
    <p className={styles.note}>{KZ._('This page is still being built.')}</p>
  </Page>
);
