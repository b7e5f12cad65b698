import DOMPurify from 'dompurify'

const tags =
  'a b br div em h1 h2 h3 h4 hr i li ol p small span strong sub sup table tbody td th thead tr u ul'

/** Keeps line breaks, emphasis, lists, tables and links to web pages, and no attribute but a link's address. */
export function sanitize(html: string): Node {
  // Where the library cannot work it would return its input as it is.
  if (!DOMPurify.isSupported) return document.createTextNode(html)
  const content = DOMPurify.sanitize(html, {
    ALLOWED_TAGS: tags.split(' '),
    ALLOWED_ATTR: ['href'],
    ALLOWED_URI_REGEXP: /^https?:\/\//i,
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  })
  if (!content) return document.createDocumentFragment()
  for (const link of content.querySelectorAll('a')) {
    const url = link.getAttribute('href')
    if (!url) link.replaceWith(...link.childNodes)
    // Should a gesture get past the click handler of `RichText`, it still does not replace the app.
    else Object.assign(link, { target: '_blank', rel: 'noopener noreferrer' })
  }
  return content
}
