/**
 * The texts that make a build a particular brand. A rebranding replaces this file; nothing changes them while
 * the application runs. An empty text leaves out what it belongs to.
 */
export const OemContent = {
  version: '24.09.2.0',
  company: 'Brinmoor Ltd.',
  productName: 'Brinmoor Mobile',
  productFamily: 'Tandrel',
  support: {
    phone: '+44 1632 960 200',
    phoneUri: 'tel:+441632960200',
    email: 'https://support.brinmoor.example/contact',
  },
  url: {
    about: 'https://www.brinmoor.example/mobile',
    docs: 'https://docs.brinmoor.example/mobile',
    support: 'https://support.brinmoor.example/',
    /** Names the latest version of the web service. */
    update: 'https://updates.brinmoor.example/webservice.txt',
    privacyPolicy: 'https://www.brinmoor.example/privacy',
    whatsNew: 'https://docs.brinmoor.example/mobile/whats-new',
  },
  demo: {
    name: 'Brinmoor HQ (Demo)',
    /** A build can name another one; `npm start` names the one that it has started. */
    url: import.meta.env.VITE_DEMO_URL ?? 'https://demo.brinmoor.example/',
    /** A second one, with several servers. */
    largerUrl: import.meta.env.VITE_LARGER_DEMO_URL ?? '',
  },
  /** Where it is not empty, a phone shows it first and goes on only when it is accepted. */
  eula: '',
  /** Any text switches push notifications on; only the empty one switches them off. */
  pushNotify: { enable: 'true' },
  /** Where usage statistics go, when the user allows it. */
  statistics: 'https://statistics.brinmoor.example/mobile',
};
