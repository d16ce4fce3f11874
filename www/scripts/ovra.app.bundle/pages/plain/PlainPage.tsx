import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';
import styles from './PlainPage.module.css';

type PlainPageProps = {
  /** Untranslated. */
  title?: string;
  /** Whether it is opened from another page, and leads back there in place of the menu. */
  isDetails?: boolean;
};

/** Stands in for a page that is not built yet. */
export const PlainPage = ({ title = '', isDetails = false }: PlainPageProps) => (
  <Page
    pageName="plain"
    header={
      <Toolbar
        left={[isDetails ? <BackButton key="back" /> : <MenuButton key="menu" />]}
        title={KZ._(title)}
      />
    }
  >
    <p className={styles.note}>{KZ._('This page is still being built.')}</p>
  </Page>
);
