import type { ReactNode } from 'react';
import { SplitPage } from '../../common/components/page/SplitPage';
import { Scrollbars } from '../../common/components/Scrollbars';
import { SettingsToolbar } from '../../header/SettingsToolbar';
import { ConfigurationSettingsSection } from '../configuration/ConfigurationSettingsSection';

type SettingsFrameProps = {
  /** Untranslated. */
  title?: string;
  /** Its sections. */
  children: ReactNode;
};

/** What all pages of settings have in common. */
export const SettingsFrame = ({ title, children }: SettingsFrameProps) => (
  <SplitPage
    pageName="settings"
    header={<SettingsToolbar sectionName={title} />}
    list={
      <Scrollbars>
        <ConfigurationSettingsSection />
      </Scrollbars>
    }
    contentKey={title}
  >
    {children}
  </SplitPage>
);
