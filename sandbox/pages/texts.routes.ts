/*
 * Serves pages of fixed text from a table, in which the key is the path and the value holds the
 * title and the body. One more page picks its title by the query. The page escapes titles but
 * takes bodies as HTML, so an entry has to escape any plain text itself, as the terms do.
 */
import { aboutUs, terms } from '../content/login-pages'
import type { Route } from '../http/router'
import { escaped, page, pageAt } from './page'

/**
 * The texts go in as HTML without escaping, so an ampersand or an angle bracket in one must be
 * written as an entity.
 */
const paragraphs = (...texts: string[]) => texts.map((text) => `<p>${text}</p>`).join('\n')

/** Pages that only say something: where each of them leads stands in the settings and in the help. */
const texts: Record<string, [title: string, body: string]> = {
  about: ['About us', aboutUs],
  terms: ['Terms', `<pre style="white-space: pre-wrap">${escaped(terms)}</pre>`],
  guide: [
    'How to use the app',
    paragraphs(
      'The practice market is open day and night.',
      'Choose a scrip, tap Buy, and see what happens.',
    ),
  ],
  'how-to-login': [
    'How to sign in',
    paragraphs('Enter your user ID and your password, then the one-time password that we send you.'),
  ],
  disclaimer: [
    'Disclaimer',
    paragraphs('Prices here are made up and say nothing about those of the exchanges.'),
  ],
  brokerage: [
    'Brokerage and charges',
    paragraphs('0.1% of what is bought or sold for delivery, Rs. 20 for any other order.'),
  ],
  neft: [
    'Bank transfer',
    paragraphs('Send the money from your own account to Practice Bank, account 0001000200030004.'),
  ],
  refer: ['Refer a friend', paragraphs('Send your friend the address of this page.')],
  'kyc-form': ['Know your client', paragraphs('Print this form, sign it and bring it to a branch.')],
  'block-access': [
    'Block your account',
    paragraphs('Call 1800-000-0000 to have your account blocked at once.'),
  ],
  holidays: ['Market holidays', paragraphs('The practice market has none.')],
  'new-issues': ['New issues', paragraphs('Apply for new shares at your branch.')],
  analysis: ['Analysis report', paragraphs('Why our analysts think so stands in this report.')],
  analyzer: ['Portfolio analyzer', paragraphs('Your holdings are being analysed.')],
  'backoffice/reports': ['Back office', paragraphs('Your reports are being made.')],
  'backoffice/logoff': ['Signed out', paragraphs('You are signed out of the back office.')],
}

/**
 * Each key becomes a GET route, slashes included: "backoffice/reports" is served at
 * /pages/backoffice/reports. A new entry in the table needs no route of its own. The last page
 * stands apart because it depends on the query: type "R" speaks of re-activating, any other value
 * or none of closing.
 */
export const routes: Route[] = [
  ...Object.entries(texts).map(([path, [title, body]]) => pageAt(path, () => page(title, body))),
  /** Suspended clients come back here, and others close their account. */
  pageAt('reactivate', ({ query }) =>
    page(
      query.type === 'R' ? 'Re-activate your account' : 'Close your account',
      paragraphs('We have received your request.'),
    ),
  ),
]
