/*
 * Tells the state of the picture by an icon and a text, and leaves its status element empty once
 * the picture is ready. The element itself stays mounted, so that assistive technology can
 * announce each change of its content. A recorder that is still busy takes precedence over the
 * text for the state.
 */
import { Icon } from '../../common/icons/Icon';
import { Icons } from '../../common/icons/Icons';
import { Rotator } from '../../common/icons/Rotator';
import styles from './AnalyticRuleEventImageError.module.css';
import type { EventPicture } from './loadEventPicture';

type AnalyticRuleEventImageErrorProps = {
  state: EventPicture['state'];
  /** The recorder may still be busy with the video. */
  isProcessing: boolean;
};

/** Says in place of the picture how it stands with it. */
export const AnalyticRuleEventImageError = ({ state, isProcessing }: AnalyticRuleEventImageErrorProps) => (
  <div className={styles.status} role="status" data-failed={state !== 'loading' || undefined}>
    {state !== 'ready' && (
      <>
        <AnalyticRuleEventImageStatusIcon loading={state === 'loading'} />
        <p>{isProcessing ? KZ._('Processing video') : describe(state)}</p>
      </>
    )}
  </div>
);

const AnalyticRuleEventImageStatusIcon = ({ loading }: { loading: boolean }) =>
  loading ? (
    <Rotator>
      <Icon icon={Icons.refresh} className={styles.icon} />
    </Rotator>
  ) : (
    <Icon icon={Icons.error} className={styles.icon} />
  );

/**
 * The caller has already ruled out 'ready'. There is no default on purpose of the types: under
 * strict checks, a further state without a case is reported here.
 */
function describe(state: Exclude<EventPicture['state'], 'ready'>): string {
  switch (state) {
    case 'loading':
      return KZ._('Loading frame');
    case 'missing':
      return KZ._('Video not available');
    case 'failed':
      return KZ._('An error occurred');
  }
}
