/*
 * Offers two switches over the alert settings in the state container. Each hands SettingSwitch a
 * pair of functions: one reads the flag from the present state, the other dispatches its new
 * value.
 */
import { PageSection } from '../../../common/pageSections/PageSection';
import { stateContainer } from '../../../stores/container';
import {
  getAlertsSettings,
  setShowWebServiceUpdateAlerts,
  setShowWhatsNewAlerts,
} from '../../../stores/container/settings';
import { SettingSwitch } from '../SettingSwitch';

/**
 * Asks the container at each call, so a getter made during an earlier render still gives the
 * present value.
 */
const getAlerts = () => getAlertsSettings(stateContainer.getState());

/** Which alerts are shown and counted. */
export const SystemAlertsSection = () => (
  <PageSection header={KZ.N_('System Alerts')}>
    <SettingSwitch
      name={KZ.N_("What's New")}
      setting={{
        get: () => getAlerts().whatsNew,
        set: (isShown) => stateContainer.dispatch(setShowWhatsNewAlerts(isShown)),
      }}
    />
    <SettingSwitch
      name={KZ.N_('Web Service Updates')}
      setting={{
        get: () => getAlerts().outOfDateWebService,
        set: (isShown) => stateContainer.dispatch(setShowWebServiceUpdateAlerts(isShown)),
      }}
    />
  </PageSection>
);
