import { Page } from '../../../common/components/page/Page';
import { AddServerPageToolbar } from './AddServerPageToolbar';
import { ServerAddColumn } from './ServerAddColumn';

/** Adds a further web service. */
export const AddServerPage = () => (
  <Page pageName="add-server-page" header={<AddServerPageToolbar />}>
    <ServerAddColumn />
  </Page>
);
