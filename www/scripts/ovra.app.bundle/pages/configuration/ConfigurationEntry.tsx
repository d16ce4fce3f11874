import type { ReactNode } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { PageSectionItem } from '../../common/pageSections/PageSectionItem';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import styles from './ConfigurationEntry.module.css';

type ConfigurationEntryProps = {
  /** Untranslated, and shown in capitals whatever the translation has. */
  name: string;
  page: PageType;
  /** Says what there is to set. */
  children: ReactNode;
};

/** The way to one area of settings. */
export function ConfigurationEntry({ name, page, children }: ConfigurationEntryProps) {
  const isOpen = useStores([ApplicationStore], () => ApplicationStore.getCurrentPageInfo().pageId === page);
  return (
    <PageSectionItem name={name} isCurrent={isOpen} onTap={() => open(page)} className={styles.entry}>
      {children}
    </PageSectionItem>
  );
}

function open(page: PageType): void {
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  if (pageId === page) return;
  if (page === PageTypes.serversettingspage) ServerActions.setIsMenuButton(false); // the way leads back here
  ApplicationActions.changePage(page);
  // Beside an open area, the way back leads past it.
  if (pageId !== PageTypes.configuration) ApplicationActions.removePageFromHistory(pageId);
}
