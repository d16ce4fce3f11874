/*
 * Shows its children until one of them throws while rendering, then a failure page whose button
 * reloads the application. React takes the new state from getDerivedStateFromError and hands the
 * error to componentDidCatch for the log.
 */
import { Component, type ReactNode } from 'react';
import { Logger } from '../libs/Logger';
import { TextButton } from './buttons/TextButton';
import styles from './ErrorBoundary.module.css';

const logger = Logger.getLogger('ErrorBoundary');

type ErrorBoundaryProps = { children: ReactNode };

/** Keeps a component that fails while drawing from taking the whole screen along without a word. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { failed: boolean }> {
  /**
   * Nothing sets this back to false, so the children stay away until the page is loaded again.
   */
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: Error) {
    logger.error('drawing failed', error);
  }

  override render() {
    if (!this.state.failed) return this.props.children;
    return (
      <main className={styles.failure}>
        <h1>{KZ._('Something went wrong.')}</h1>
        <p role="alert">{KZ._('Your settings are safe. Start the application again to go on.')}</p>
        <TextButton className={styles.again} onTap={() => location.reload()}>
          {KZ._('Start again')}
        </TextButton>
      </main>
    );
  }
}
