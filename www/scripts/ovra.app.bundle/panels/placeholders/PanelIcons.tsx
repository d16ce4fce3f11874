import { Icon } from '../../common/icons/Icon';
import { classNames } from '../../libs/classNames';
import styles from './PanelIcons.module.css';

type PanelIconProps = {
  /** One of the values of `Icons`. */
  icon: string;
};

/** An icon in the middle of a panel, as large as the panel allows. */
export const PanelIcon = ({ icon }: PanelIconProps) => <Icon icon={icon} className={styles.icon} />;

/** In characters: more than that makes more than two lines in a small panel. */
const LONG = 40;

/** The same with words below it. */
export function PanelTextIcon({ icon, iconText = '' }: PanelIconProps & { iconText?: string }) {
  if (!iconText) return <PanelIcon icon={icon} />;
  const isLong = iconText.length > LONG;
  return (
    <>
      <Icon
        icon={icon}
        className={classNames(styles.icon, styles.besideText, isLong && styles.besideSentences)}
      />
      <span className={classNames(styles.text, isLong && styles.sentences)}>{iconText}</span>
    </>
  );
}

/** For a panel whose recording is being looked for. */
export const FetchingIcon = () => <SpinnerIcon iconText={KZ._('Fetching search results')} />;

const DOTS = [0, 1, 2, 3, 4, 5];

/** Six dots that chase one another while something is on its way. */
export const SpinnerIcon = ({ iconText }: { iconText?: string }) => (
  <>
    <span className={styles.spinner} aria-hidden="true">
      {DOTS.map((dot) => (
        <i key={dot} style={{ rotate: `${dot * 60}deg`, animationDelay: `${dot * -100}ms` }} />
      ))}
    </span>
    {iconText && <span className={styles.text}>{iconText}</span>}
  </>
);
