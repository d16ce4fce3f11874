import '../../../../css/advanced/pages/pageUsers.css';
import type { PageScript } from '../ConfigPage';
import { UsersPage } from '../users/UsersPage';

/** The user accounts of a system, and their groups. */
export const start: PageScript = (page) => void new UsersPage(page);
