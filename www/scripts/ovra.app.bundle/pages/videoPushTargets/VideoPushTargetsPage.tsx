/*
 * Settles what will be sent, stores it, and leaves choosing and sending to the list and the
 * button, which meet in VideoPushStore.
 */
import { useEffect, useState } from 'react';
import VideoPushActions from '../../actions/VideoPushActions';
import { Page } from '../../common/components/page/Page';
import VideoPushStore from '../../stores/VideoPushStore';
import { getLiveContent } from './getLiveContent';
import { SendButton } from './SendButton';
import { VideoPushTargetsList } from './VideoPushTargetsList';
import { VideoPushTargetsToolbar } from './VideoPushTargetsToolbar';

const LIST_ID = 'video-push-targets-list';

/** The displays of others, to which the user sends one camera, or else what the live page shows. */
export function VideoPushTargetsPage() {
  // Fixed for the whole visit: later changes of the live page don't alter it.
  const [content] = useState(() => VideoPushStore.getTargetContent() ?? getLiveContent());
  useEffect(() => {
    if (content && !VideoPushStore.getTargetContent()) VideoPushActions.setTargetContent.defer(content);
    // Ticks and messages end with the visit. The content stays, so that a detour can return to it.
    return () => {
      VideoPushActions.unselectAllTargets.defer();
      VideoPushActions.clearMessages.defer();
    };
  }, [content]);
  return (
    <Page
      pageName="video-push-targets-page"
      header={<VideoPushTargetsToolbar id={LIST_ID} />}
      footer={<SendButton />}
    >
      <VideoPushTargetsList id={LIST_ID} />
    </Page>
  );
}
