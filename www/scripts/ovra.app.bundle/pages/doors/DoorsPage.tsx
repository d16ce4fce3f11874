/*
 * Puts a toolbar above the list of doors, and gives both the same id so that they refer to one
 * list.
 */
import { Page } from '../../common/components/page/Page';
import { DoorsList } from '../../lists/doors/DoorsList';
import { DoorsToolbar } from './DoorsToolbar';

const LIST_ID = 'doors-page-list';

/** The doors of every recorder. */
export const DoorsPage = () => (
  <Page pageName="doors-page" header={<DoorsToolbar id={LIST_ID} />}>
    <DoorsList id={LIST_ID} />
  </Page>
);
