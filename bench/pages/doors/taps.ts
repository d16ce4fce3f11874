/**
 * Gives the page `takeNotes`: what the user has pressed since the last look, and what the page has sent for it, of the
 * requests that open doors, switch triggers and log in to devices. Times are milliseconds since 1970.
 */
Object.assign(
  window,
  (() => {
    const notes: object[] = [];
    const note = (kind: string, what: object = {}) => notes.push({ kind, time: Date.now(), ...what });

    // The nearest button or menu item around the target is taken, so a press on an icon inside a
    // button counts for the button.
    const onPress = ({ target }: Event) => {
      const control = target instanceof Element ? target.closest('button, [role="menuitem"]') : null;
      if (!control) return;
      const name = control.getAttribute('aria-label') ?? control.textContent;
      note('press', { name, isDisabled: control.matches('[aria-disabled="true"], :disabled') });
    };
    // Capturing on the window notes the press before handlers further down can stop the event or
    // change the control's name.
    addEventListener('pointerdown', onPress, true);
    for (const kind of ['pause', 'resume']) document.addEventListener(kind, () => note(kind), true);

    const read = (text: string): { success?: boolean; actionSuccessful?: boolean } => {
      try {
        return JSON.parse(text);
      } catch {
        return {};
      }
    };
    const paths = ['securityintegrations.web/sensors', 'securityintegrations.web/login', 'trigger.web'];
    // Taken before `Object.assign` replaces it; otherwise the wrapper below would call itself.
    const { fetch } = window;
    let requests = 0;
    return {
      takeNotes: () => notes.splice(0),
      async fetch(address: string, options: RequestInit = {}) {
        const path = paths.find((each) => address.endsWith(each));
        // Everything else passes through unnoted, as does a request aborted beforehand, which is
        // never sent.
        if (options.method !== 'POST' || !path || options.signal?.aborted) return fetch(address, options);
        const request = ++requests;
        note('sent', { request, path, fields: Object.fromEntries(new URLSearchParams(`${options.body}`)) });
        try {
          const response = await fetch(address, options);
          // A body can be read only once, so a clone is read and the caller gets the response
          // unread.
          const { success, actionSuccessful } = read(await response.clone().text());
          // The answer {"success":true} is enough for `trigger.web`, but the other two paths also
          // need `actionSuccessful`.
          const isCarriedOut = path === 'trigger.web' || actionSuccessful === true;
          note('answered', { request, path, isAccepted: response.ok && success === true && isCarriedOut });
          return response;
        } catch (error) {
          note('answered', { request, path, isAccepted: false });
          throw error;
        }
      },
    };
  })(),
);
