import type { ReactNode } from 'react';
import { PanelGroupLiveButton } from '../../common/buttons/PanelGroupLiveButton';
import { PreviewPage } from '../../common/components/page/PreviewPage';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';
import { formatString } from '../../libs/UiUtils';
import { AssociatedVideo } from '../../panels/AssociatedVideo';
import type { AssociationTarget } from '../../panels/findAssociatedCameras';
import { PanelGroupSearchButton } from '../../panels/PanelGroupSearchButton';
import { useAssociatedCameras } from '../../panels/useAssociatedCameras';
import styles from './DetailsPage.module.css';

type DetailsPageProps = {
  pageName: string;
  title?: string;
  /** Shows the cameras around what the page tells of. */
  panelGroupId: string;
  /** What these cameras have to be associated with. */
  target?: AssociationTarget;
  children: ReactNode;
};

/** A page about something with cameras around it: their live video, and below or beside it all the rest. */
export function DetailsPage({ pageName, title, panelGroupId, target, children }: DetailsPageProps) {
  const cameras = useAssociatedCameras(target, panelGroupId);
  const hasCameras = cameras.state === 'shown';
  return (
    <PreviewPage
      pageName={pageName}
      header={<Toolbar left={[<BackButton key="back" />]} title={title} />}
      isPreviewShared
      preview={(size) => hasCameras && <AssociatedVideo size={size} panelGroupId={panelGroupId} />}
    >
      {hasCameras && (
        <>
          {cameras.uncertainNames.length > 0 && (
            <p className={styles.note} role="status">
              {formatString(KZ._('May show another place: {0}'), [cameras.uncertainNames.join(', ')])}
            </p>
          )}
          <div className={styles.buttons}>
            <PanelGroupLiveButton panelGroupId={panelGroupId} />
            <PanelGroupSearchButton panelGroupId={panelGroupId} />
          </div>
        </>
      )}
      {children}
      {/* Above, it would move what a finger aims at. */}
      {(cameras.state === 'asking' || cameras.state === 'failed') && (
        <p className={styles.note} role="status">
          {cameras.state === 'asking' ? KZ._('Loading…') : KZ._('The cameras nearby could not be loaded.')}
        </p>
      )}
    </PreviewPage>
  );
}
