import { classNames } from '../../libs/classNames';
import styles from './StateText.module.css';

/** How a web service or a recorder is doing, and what the user can do about it. */
export type ConnectionState = {
  /** Translated. */
  text: string;
  tone: 'calm' | 'good' | 'attention' | 'error';
  remedy?: 'logIn' | 'tryAgain';
};

type StateTextProps = { state: ConnectionState };

export function StateText({ state: { text, tone } }: StateTextProps) {
  return (
    <p className={classNames(styles.state, styles[tone])} role="status">
      {text}
    </p>
  );
}
