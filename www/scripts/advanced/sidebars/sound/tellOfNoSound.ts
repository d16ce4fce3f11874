import { html } from 'lit-html';
import { _ } from '../../core/texts';
import { openModal } from '../../kit/modal/openModal';

/** The user's wish not to be told again. */
const COOKIE = 'audioSupportNotification';
const YEAR = 365 * 24 * 60 * 60;

/** Tells that no sound can be played here, unless the user has had enough of that. */
export function tellOfNoSound(): void {
  if (document.cookie.split('; ').includes(`${COOKIE}=false`)) return;
  const { element } = openModal({
    title: _('Sound'),
    content: html`
      <div id="audioSupportNotification">
        <p class="message">${_('This browser cannot play the sound of this web service.')}</p>
        <label class="choice">
          <input id="disableAudioSupportNotification" type="checkbox" />
          ${_('Do not show this again')}
        </label>
      </div>
    `,
    buttons: { ok: { text: _('OK') } },
    onClosed: (by) => {
      const box = element.querySelector<HTMLInputElement>('#disableAudioSupportNotification');
      if (by !== 'ok' || !box?.checked) return;
      // biome-ignore lint/suspicious/noDocumentCookie: the newer way to write one is missing from pages over plain HTTP
      document.cookie = `${COOKIE}=false; path=/; domain=${location.hostname}; max-age=${YEAR}`;
    },
  });
}
