/*
 * Puts the list of settings areas beside the sections of the open page. The page's id comes from
 * the store and marks the open area in the list, while the title goes to the toolbar.
 */
import type { ReactNode } from 'react';
import { SplitPage } from '../../common/components/page/SplitPage';
import { Scrollbars } from '../../common/components/Scrollbars';
import { SettingsToolbar } from '../../header/SettingsToolbar';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import { ConfigurationSettingsSection } from '../configuration/ConfigurationSettingsSection';

/**
 * `SettingsPage` gives no title, so the toolbar must do without one.
 */
type SettingsFrameProps = {
  /** Untranslated. */
  title?: string;
  /** Its sections. */
  children: ReactNode;
};

/** What all pages of settings have in common. */
export function SettingsFrame({ title, children }: SettingsFrameProps) {
  const { pageId } = useStores(ApplicationStore.getCurrentPageInfo);
  return (
    <SplitPage
      pageName="settings"
      header={<SettingsToolbar sectionName={title} />}
      list={
        <Scrollbars>
          <ConfigurationSettingsSection openPage={pageId} />
        </Scrollbars>
      }
    >
      {children}
    </SplitPage>
  );
}
