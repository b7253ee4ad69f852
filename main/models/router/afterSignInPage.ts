/*
 * Builds the small page the browser shows after a sign-in, with its style inline so that it needs
 * no second request. The outcome picks the text, which is looked up and escaped before it goes
 * into the markup.
 */
import { mainLanguage, tm } from '../../app/lookUpText.ts'

export type CallbackPage = 'noAuth' | 'unknown' | 'already' | 'localOnly' | 'done'

const STYLE = `
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #f7f5f0; color: #1f1d1a }
  p { max-width: 28em; margin: 2em; font: 1.35rem/1.5 Georgia, serif; text-align: center }`

/** What the browser shows when it comes back from the router. */
export function callbackPage(page: CallbackPage): string {
  return `<!doctype html>
<html lang="${mainLanguage()}">
<head><meta charset="utf-8"><title>Quillbeam</title><style>${STYLE}</style></head>
<body><p>${escapeHtml(tm(`main.openrouter.callback.${page}`))}</p></body>
</html>`
}

function escapeHtml(text: string): string {
  // The ampersand goes first; done later, it would turn the `&lt;` made from `<` into `&amp;lt;`.
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;')
}
