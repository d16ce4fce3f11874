import ApplicationActions from '../../actions/ApplicationActions';
import { chooseStartPage } from '../../libs/chooseStartPage';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import store from '../../stores/container';
import { shouldDisplayAddServerAlert } from '../../stores/container/app';
import PermissionsStore from '../../stores/PermissionsStore';
import StartupStore from '../../stores/StartupStore';
import { Permissions } from '../../types/Permissions';

/** The pages that permissions open, the best one last. */
const RANKING: readonly PageType[] = [PageTypes.searchSelection, PageTypes.live];

const choose = (permissions: Permissions) =>
  chooseStartPage(permissions, shouldDisplayAddServerAlert(store.getState()));

const isShown = (page: PageType) => ApplicationStore.getCurrentPageInfo().pageId === page;

/** The page that follows the splash screen. It gets better as web services grant their permissions. */
export class StartPage {
  #page = choose(new Permissions());

  /** Opens a better page at once, without waiting for further web services, unless the user has gone elsewhere. */
  update(): void {
    const page = choose(PermissionsStore.getAppPermissions());
    if (RANKING.indexOf(page) <= RANKING.indexOf(this.#page)) return;
    const isUserWaiting = isShown(PageTypes.splashScreen) || isShown(this.#page);
    this.#page = page;
    if (isUserWaiting && StartupStore.isSplashScreenVisible()) ApplicationActions.changePage(page);
  }

  leaveSplashScreen(): void {
    if (isShown(PageTypes.splashScreen)) ApplicationActions.changePage(this.#page);
  }
}
