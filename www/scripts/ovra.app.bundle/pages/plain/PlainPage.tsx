import type { ReactElement } from 'react';
import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';
import styles from './PlainPage.module.css';

type PlainPageProps = { /** Untranslated. */ title?: string };

const createPage =
  (wayOut: ReactElement) =>
  ({ title = '' }: PlainPageProps) => (
    <Page pageName="plain" header={<Toolbar left={[wayOut]} title={KZ._(title)} />}>
      <p className={styles.note}>{KZ._('This page is still being built.')}</p>
    </Page>
  );

/** Stands in for a page that is not built yet. */
export const PlainPage = createPage(<MenuButton key="menu" />);

/** The same for one that is opened from another page, and leads back there. */
export const PlainDetailsPage = createPage(<BackButton key="back" />);
