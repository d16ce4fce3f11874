import { subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { loadPersistently } from '../kit/loadLate';
import type { LoginQuestions } from './LoginQuestions';

/** Asks for user names and passwords. What that needs comes with the first question. */
export class LoginCredentialsDialog {
  constructor({ node = 'loginCredentialsDialog' }: NodeConfig = {}) {
    const content = elementOf(node);
    let questions: LoginQuestions | undefined;
    subscribe('displayLoginCredentialsDialog', async (host, port, systemId) => {
      const loaded = await loadPersistently(() => import('./LoginQuestions'));
      if (!loaded) return;
      questions ??= new loaded.LoginQuestions(content);
      questions.ask({ host, port, systemId });
    });
  }
}
