/*
 * Shows the text of the license that LicensesPageStore holds as its target, beside the list of
 * licenses. A tap in that list changes the target, and the store then supplies the new title, the
 * marked row and the text or the state of its request.
 */
import { SplitPage } from '../../common/components/page/SplitPage';
import { Scrollbars } from '../../common/components/Scrollbars';
import { BusySpinner } from '../../common/icons/BusySpinner';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';
import type { LicenseItem } from '../../libs/LicenseItem';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { useStores } from '../../libs/useStores';
import LicensesPageStore from '../../stores/LicensesPageStore';
import styles from './LicensePage.module.css';
import { LicensesList } from './LicensesList';

/** The text of one licence. */
export function LicensePage() {
  const { license, content, contentStatus } = useStores(() => ({
    license: LicensesPageStore.getTargetLicense(),
    content: LicensesPageStore.getTargetLicenseContent(),
    contentStatus: LicensesPageStore.getTargetLicenseContentRequestStatus(),
  }));
  // Failure is asked first, since a failed request may leave no content and would otherwise show
  // the spinner for good. Content is compared with undefined because an empty text is a valid one
  // and must not count as still loading.
  return (
    <SplitPage
      pageName="license"
      header={<LicenseToolbar license={license} />}
      list={
        <Scrollbars>
          <LicensesList selected={license} />
        </Scrollbars>
      }
      contentKey={license?.path}
    >
      {contentStatus === RequestStatusTypes.failed ? (
        <LicenseErrorContent />
      ) : content === undefined ? (
        <LicenseLoadingContent />
      ) : (
        <LicenseContent text={content} />
      )}
    </SplitPage>
  );
}

/**
 * The general title stands in until a license has been chosen.
 */
const LicenseToolbar = ({ license }: { license?: LicenseItem }) => (
  <Toolbar left={[<BackButton key="back" />]} title={license?.names ?? KZ._('Open Source Module')} />
);

const LicenseLoadingContent = () => (
  <div className={styles.message} role="status">
    {KZ._('Loading license content ...')}
    <BusySpinner />
  </div>
);

const LicenseErrorContent = () => (
  <div className={styles.message} role="status">
    {KZ._('An error occurred while retrieving the license.')}
  </div>
);

/**
 * React inserts the text as plain characters, so markup such as <b> is shown literally, and the
 * pre element keeps spaces and line breaks.
 */
const LicenseContent = ({ text }: { text: string }) => <pre className={styles.text}>{text}</pre>;
