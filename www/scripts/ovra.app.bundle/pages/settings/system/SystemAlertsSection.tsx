import { PageSection } from '../../../common/pageSections/PageSection';
import store from '../../../stores/container';
import {
  getAlertsSettings,
  setShowWebServiceUpdateAlerts,
  setShowWhatsNewAlerts,
} from '../../../stores/container/settings';
import { SettingSwitch } from '../SettingSwitch';

const getAlerts = () => getAlertsSettings(store.getState());

/** Which alerts are shown and counted. */
export const SystemAlertsSection = () => (
  <PageSection header={KZ.N_('System Alerts')}>
    <SettingSwitch
      name={KZ.N_("What's New")}
      setting={{
        get: () => getAlerts().whatsNew,
        set: (isShown) => store.dispatch(setShowWhatsNewAlerts(isShown)),
      }}
    />
    <SettingSwitch
      name={KZ.N_('Web Service Updates')}
      setting={{
        get: () => getAlerts().outOfDateWebService,
        set: (isShown) => store.dispatch(setShowWebServiceUpdateAlerts(isShown)),
      }}
    />
  </PageSection>
);
