import { TextButton } from '../../common/buttons/TextButton';
import styles from './Connection.module.css';
import { LoginForm, type LoginFormProps } from './LoginForm';
import { StateLine, type Tone } from './StateLine';

/** How a web service or a recorder is doing. Both texts are translated where they are shown. */
export type ConnectionState = {
  text: string;
  tone: Tone;
  /** What is wrong, or what the user can do about it. */
  advice?: string;
  remedy?: 'logIn' | 'tryAgain' | 'switchOn';
};

type ConnectionProps = LoginFormProps & { state: ConnectionState; onRestart: () => void };

/** Tells how a web service or a recorder is doing, and offers what helps. */
export function Connection({ state, onRestart, ...login }: ConnectionProps) {
  const { text, tone, advice, remedy } = state;
  return (
    <>
      <div role="status">
        <StateLine tone={tone} text={KZ._(text)} />
        {advice && <p className={styles.advice}>{KZ._(advice)}</p>}
      </div>
      {remedy === 'logIn' && <LoginForm {...login} />}
      {(remedy === 'tryAgain' || remedy === 'switchOn') && (
        <TextButton className={styles.button} onTap={onRestart}>
          {remedy === 'tryAgain' ? KZ._('Try again') : KZ._('Switch on')}
        </TextButton>
      )}
    </>
  );
}
