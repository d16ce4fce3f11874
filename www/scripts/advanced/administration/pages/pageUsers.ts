import '../../../../css/advanced/pages/pageUsers.css';
import type { PageScript } from '../ConfigPage';
import { UsersPage } from '../users/UsersPage';

export { default as markup } from '../../../../partials/pageUsers.html?raw';

/** The user accounts of a system, and their groups. */
export const start: PageScript = (page) => void new UsersPage(page);
