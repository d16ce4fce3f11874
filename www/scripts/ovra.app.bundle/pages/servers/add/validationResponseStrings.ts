/** Untranslated: the language may not be known yet when this module loads. */
export const VALIDATION_RESPONSE_STRINGS = {
  validServerAddress: KZ.N_('An address has no spaces in it. Remove them and go on.'),
  invalidUrl: KZ.N_('Begin the address with https:// or http://, or leave that part out.'),
  duplicateAddress: KZ.N_('You have already added the web service at this address.'),
  /** No fault: by this text a form knows that a test is running. */
  searching: KZ.N_('Looking for the web service…'),
  /** A web view doesn't tell a certificate that it has refused from silence. */
  serverType: KZ.N_(
    'No web service answers at this address. Check the address and its port, that this device is on the right network, and that it trusts the certificate of the web service.',
  ),
  unsupported: KZ.N_('Unable to connect to an unsupported web service version.'),
  serverList: KZ.N_(
    'The web service answers, but did not list its servers. Try again in a moment, or ask its administrator.',
  ),
  invalidLogin: KZ.N_(
    'The login failed. Check the username and the password. If they are right, the server may be out of reach.',
  ),
};
