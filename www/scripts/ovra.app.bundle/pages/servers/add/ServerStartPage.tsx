import { Page } from '../../../common/components/page/Page';
import { ServerAddColumn } from './ServerAddColumn';
import { ServerAddPageToolbar } from './ServerAddPageToolbar';

/** Welcomes a user without a web service. There is nowhere else to go until one is added. */
export const ServerStartPage = () => (
  <Page pageName="server-start-page" header={<ServerAddPageToolbar />} disableSwipe>
    <ServerAddColumn />
  </Page>
);
