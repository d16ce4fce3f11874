/** The web service's front page: fits it to the window, and fills in what opens a recorder without a log-in. */

/** Pixels. */
const WIDEST_PAGE = 1000;
const WIDEST_SMALL_PAGE = 850;

const body = document.querySelector<HTMLElement>('.loginBody');
const page = document.querySelector<HTMLElement>('.loginPage');

function layOut(): void {
  if (!body || !page) return;
  if (body.offsetWidth < page.offsetWidth) page.style.width = 'auto';
  else if (body.offsetWidth > WIDEST_PAGE) page.style.width = `${WIDEST_PAGE}px`;
  const isSmall = page.offsetWidth <= WIDEST_SMALL_PAGE;
  const [from, to] = isSmall
    ? ['loginPage.css', 'loginPage-smallScreen.css']
    : ['loginPage-smallScreen.css', 'loginPage.css'];
  for (const link of document.querySelectorAll<HTMLLinkElement>(`link[href$="/${from}"]`)) {
    link.href = link.href.replace(from, to);
  }
}

const servers = document.querySelector<HTMLSelectElement>('#select');
const username = document.querySelector<HTMLInputElement>('#u');
const password = document.querySelector<HTMLInputElement>('#p');

function fillIn(): void {
  const [chosen] = servers?.selectedOptions ?? [];
  if (!username || !password) return;
  const { dataset } = chosen ?? {};
  const isOpen = dataset?.passthrough === 'True';
  username.value = (isOpen && dataset.username) || '';
  password.value = (isOpen && dataset.password) || '';
  if (!isOpen) username.focus();
}

window.addEventListener('resize', layOut);
servers?.addEventListener('change', fillIn);
fillIn();
document.querySelector<HTMLElement>('.leftFooter')?.style.setProperty('bottom', '0');
layOut();
