import { h, type FunctionalComponent, type VNodeChild } from 'vue'

const shown = new Set(
  'B BR DIV EM H1 H2 H3 H4 HR I LI OL P SMALL SPAN STRONG SUB SUP TABLE TBODY TD TH THEAD TR U UL'.split(' '),
)
const dropped = new Set('SCRIPT STYLE TEMPLATE IFRAME OBJECT SVG MATH NOSCRIPT TITLE'.split(' '))

/**
 * Shows a text that may carry simple markup and comes from outside: line breaks, emphasis, lists and tables stay.
 * Nothing else of it gets into the page: no attribute, no address, no script.
 */
export const RichText: FunctionalComponent<{ text: string }> = ({ text }) => {
  // What is parsed into a template neither runs nor loads anything.
  const parsed = document.createElement('template')
  parsed.innerHTML = text
  return h('div', { style: 'white-space: pre-line' }, safeChildren(parsed.content))
}

RichText.props = ['text']

const safeChildren = (parent: Node): VNodeChild[] =>
  [...parent.childNodes].map((node) => {
    // A form's fields can take the place of its own properties.
    if (node instanceof HTMLFormElement) return null
    if (node.nodeType === Node.TEXT_NODE) return node.textContent
    const name = node.nodeName.toUpperCase()
    if (node.nodeType !== Node.ELEMENT_NODE || dropped.has(name)) return null
    return shown.has(name) ? h(name.toLowerCase(), safeChildren(node)) : safeChildren(node)
  })
