const subjects = [
  'Grant of licence',
  'Your site and your video',
  'Passwords',
  'Updates',
  'Third-party software',
  'Privacy of those who are filmed',
  'Recordings as evidence',
  'Availability',
  'Warranty',
  'Liability',
  'Termination',
  'Governing law',
];

const clause = (subject: string, index: number) => `${index + 1}. ${subject.toUpperCase()}

    (a) This clause is a sample. It is as long as such clauses usually are, so that one can see how the page breaks its lines and how it scrolls.

    (b) Its indented paragraphs and its blank lines must show as they stand here.
`;

/** Stands in for the agreement that a brand may have: long, and laid out with spaces as such texts are. */
export const sampleAgreement = `END-USER AGREEMENT (SAMPLE)

Please read this text before you use the application. The full wording is kept at
https://www.example.test/legal/agreements/mobile/end-user/current/the-full-wording-in-all-languages.html

${subjects.map(clause).join('\n')}`;
