import { chooseStartPage } from '../../libs/chooseStartPage';
import type { PageType } from '../../libs/PageTypes';
import { stateContainer } from '../container';
import { shouldDisplayAddServerAlert } from '../container/app';
import PermissionsStore from '../PermissionsStore';

/** Where everything begins for whoever has these rights. */
export const findStartPage = (): PageType =>
  chooseStartPage(
    PermissionsStore.getAppPermissions(),
    shouldDisplayAddServerAlert(stateContainer.getState()),
  );
