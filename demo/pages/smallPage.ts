import { escape as escapeMarkup } from 'es-toolkit';
import type { DemoReply } from '../http';
import { asPage } from './asPage';

type SmallPage = {
  title: string;
  /** The names of its style sheets, beside those that all small pages share. */
  sheets: readonly string[];
  /** The paths of its scripts. */
  scripts?: readonly string[];
  /** What stands in the page's `<body>` tag. */
  attributes?: string;
  content: string;
};

const tag = (text: string) => `${text}\n`;

/** One of the pages that need neither client: they take their colours and sizes, and no script of them. */
export const showSmallPage = ({
  title,
  sheets,
  scripts = [],
  attributes = '',
  content,
}: SmallPage): DemoReply =>
  asPage(`<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeMarkup(title)}</title>
<link rel="icon" href="data:,">
<link rel="stylesheet" href="css/tokens.css">
${['basics', ...sheets].map((name) => tag(`<link rel="stylesheet" href="css/servicePages/${name}.css">`)).join('')}</head>
<body ${attributes}>
${content}
${scripts.map((path) => tag(`<script src="${path}"></script>`)).join('')}</body>
</html>`);

/** The hill of the mark ends the head of a page. */
export const head = (name: string) => `<header class="head">
<p class="brand"><svg viewBox="8 8 32 32" aria-hidden="true"><clipPath id="lens"><circle cx="24" cy="24" r="13"/></clipPath><path clip-path="url(#lens)" d="M8 30C16 19 20 22 25 26s8 2 15-4v20H8z"/><circle class="ring" cx="24" cy="24" r="13"/></svg>${escapeMarkup(name)}</p>
<svg class="hill" viewBox="0 0 144 13" preserveAspectRatio="none" aria-hidden="true"><path d="M0 12C30 1 50 4 76 8s48 5 68-7v12H0z"/></svg>
</header>`;

/** A refused log-in, where there was one. */
export const describeFailure = (failure: string) =>
  failure && `<p class="error" role="alert">${escapeMarkup(failure)}</p>`;

export const LOGIN_FAILED = 'Login failed. Invalid username/password.';
