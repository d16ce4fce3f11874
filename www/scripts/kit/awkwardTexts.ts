/** What people and web services really send. Every widget that shows a text is shown with these too. */
export const awkwardTexts = {
  long: 'Loading Dock North, second gate behind the old grain store, looking towards the weighbridge',
  /** Ten thousand characters without a blank to break at. */
  endless: 'Unbreakable'.repeat(910).slice(0, 10_000),
  rightToLeft: 'مدخل المستودع الشمالي',
  markup: '<img src=x onerror="alert(1)"><b>Gate</b> & "Yard"',
} as const;
