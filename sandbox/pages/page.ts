import type { Call, Reply, Route } from '../http/router'

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

/** Text as it may stand in a page, whoever wrote it. */
export const escaped = (text: string): string => text.replace(/[&<>"]/g, (sign) => entities[sign] ?? sign)

/** A page of somebody outside: plain, and readable on a phone. */
export const page = (title: string, body: string): Reply => ({
  headers: { 'content-type': 'text/html; charset=utf-8' },
  text: `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escaped(title)}</title>
<style>
body { font: 16px/1.5 system-ui, sans-serif; max-width: 36rem; margin: 0 auto; padding: 1.5rem; color: #222 }
button { font: inherit; padding: .6rem 1.2rem; margin: 1rem .5rem 0 0 }
</style>
<h1>${escaped(title)}</h1>
${body}
</html>`,
})

export const pageAt = (
  path: string,
  answer: (call: Call) => Reply,
  method: Route['method'] = 'GET',
): Route => ({
  method,
  path: `/pages/${path}`,
  handle: answer,
})

/** What a form sends. */
export const formOf = ({ body }: Call): URLSearchParams =>
  new URLSearchParams(typeof body === 'string' ? body : '')

/** A script's value: no text in it can end the script. */
export const scriptValue = (value: unknown): string => JSON.stringify(value).replaceAll('<', '\\u003c')

/** Standard Base64 in an address: a plus sign arrives as a blank. */
export const decoded = (text = ''): string =>
  Buffer.from(text.replaceAll(' ', '+'), 'base64').toString('utf8')
