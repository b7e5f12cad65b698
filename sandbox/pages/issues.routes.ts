/*
 * Serves the prospectus, the registrar's page and the logo of a new issue. A shared wrapper first
 * looks up the issue by the code in the path, so the answers can rely on having one, and an
 * unknown code ends in a 404 for all of them.
 */
import { findIssue, type Issue } from '../corporate/issues'
import { Refusal, type Call, type Reply } from '../http/router'
import { escaped, page, pageAt } from './page'

/**
 * The last part of the path is `what`: "logo" is served at /pages/issues/:code/logo.
 */
const about = (what: string, answer: (issue: Issue) => Reply) =>
  pageAt(`issues/:code/${what}`, ({ params }: Call) => {
    const issue = findIssue(params.code ?? '')
    if (!issue) throw new Refusal(404, 'There is no such issue')
    return answer(issue)
  })

/** What a company and its registrar publish about a new issue. */
export const routes = [
  about('prospectus', ({ name, size }) =>
    page('Prospectus', `<p>${escaped(name)} offers shares for Rs. ${size} crore.</p>`),
  ),
  about('registrar', ({ name, registrar }) =>
    page(registrar, `<p>The shares of ${escaped(name)} are allotted here.</p>`),
  ),
  about('logo', ({ name }) => ({
    headers: { 'content-type': 'image/svg+xml' },
    text: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><rect width="96" height="96" fill="#2f6f62"/><text x="48" y="64" text-anchor="middle" font-family="sans-serif" font-size="48" fill="#fff">${escaped(name.slice(0, 1))}</text></svg>`,
  })),
]
