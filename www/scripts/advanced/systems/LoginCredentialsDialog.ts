import { publish, subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { loadLate } from '../kit/loadLate';
import type { LoginQuestions } from './LoginQuestions';

/** Asks for user names and passwords. What that needs comes with the first question. */
export class LoginCredentialsDialog {
  constructor({ node }: NodeConfig) {
    const content = elementOf(node);
    let questions: LoginQuestions | undefined;
    subscribe('displayLoginCredentialsDialog', async (host, port, systemId) => {
      const loaded = await loadLate(() => import('./LoginQuestions'));
      if (!loaded) return publish('loginCanceled', systemId); // the next log-in asks again
      questions ??= new loaded.LoginQuestions(content);
      questions.ask({ host, port, systemId });
    });
  }
}
