/*
 * Shows a code to scan and reloads until somebody has signed in with it. The first path makes a
 * new login and redirects to the page of its token, which looks up the state of that login at
 * every load.
 */
import { renderSVG } from 'uqr'
import { newWebLogin, webLoginOf } from '../accounts/visitors'
import { escaped, page, pageAt } from './page'

/** The login of the web trading site: it waits until a phone has scanned its code. */
export const routes = [
  pageAt('web-login', () => ({ status: 303, headers: { location: `web-login/${newWebLogin()}` }, text: '' })),
  pageAt('web-login/:token', ({ params }) => {
    const token = params.token ?? ''
    const user = webLoginOf(token)
    if (user === undefined)
      return page('Practice Web', '<p>This code is over. Open the login page again.</p>')
    // Undefined is dealt with above, so an empty user means that the login still waits, and the
    // page below reloads after two seconds.
    if (user) return page('Practice Web', `<p id="user">${escaped(user)} is signed in.</p>`)
    return page(
      'Practice Web',
      `<meta http-equiv="refresh" content="2">
<p>Scan this code with the app on your phone.</p>
<div style="width: 16rem">${renderSVG(token, { border: 2 })}</div>
<p><code id="token">${token}</code></p>`,
    )
  }),
]
