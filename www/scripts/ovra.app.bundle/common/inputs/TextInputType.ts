/** The kinds of text that a field takes. The kind decides which keyboard a phone offers. */
export const TextInputType = ['text', 'password', 'search', 'email', 'tel', 'number', 'url'] as const;
export type TextInputType = (typeof TextInputType)[number];
