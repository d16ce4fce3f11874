import ApplicationActions from '../../actions/ApplicationActions';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';

/** Shows a snackbar that leads to the alerts, unless the same one is waiting already. */
export function announceAlerts(message: string): void {
  if (ApplicationStore.getState().snackbars.some((waiting) => waiting.message === message)) return;
  const callback = () => ApplicationActions.changePage(PageTypes.systemAlerts);
  ApplicationActions.setSnackbar({ message, button: { text: KZ._('MORE INFO'), callback } });
}
