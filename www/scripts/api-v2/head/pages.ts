/**
 * The pages that the web service serves to browsers, and what they fetch, relative to its address. Its log-in form
 * shares the path of log-ins to recorders. Host pages have no use for these, so they aren't among `urls`.
 */
export const pages = {
  advanced: 'advanced.web',
  license: 'license.web',
  partial: 'partial.web',
  /** One picture that loads itself again, for whoever has logged in on the front page. */
  refresh: 'refresh.web',
  resource: 'resource.web',
} as const;
