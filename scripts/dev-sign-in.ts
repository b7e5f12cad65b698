import type { Plugin } from 'vite'

/**
 * Signs the dev server's page in, because saving a file may reload it and a session does not survive that. It enters the
 * practice M-PIN as soon as the app asks for it, for the client who was here last. With `?login` in the address it
 * does not. Builds know nothing of it.
 */
export const devSignIn = (): Plugin => ({
  name: 'dev-sign-in',
  apply: 'serve',
  transformIndexHtml: {
    order: 'post',
    handler: (_, { path }) =>
      path === '/index.html' ? [{ tag: 'script', children: `(${signIn})()`, injectTo: 'head' }] : [],
  },
})

/** Runs in the page, so it can use nothing of this file. */
function signIn() {
  if (new URLSearchParams(location.search).has('login')) return
  const isKnown = Object.keys(localStorage).some((key) => key.startsWith('zolt.savedUser_'))
  if (!isKnown) {
    const user = { userId: 'ZOLT01', userName: 'ZOLT01', MPINEnable: 'Y', Fingerprint: 'N', TOTPEnable: 'N' }
    localStorage.setItem('zolt.savedUser_ZOLT01', JSON.stringify(JSON.stringify(user)))
    localStorage.setItem('zolt.biometricsOffer_ZOLT01', 'false')
  }
  const digits = [...'1234']
  const until = Date.now() + 60_000
  const timer = setInterval(() => {
    const keys = document.querySelectorAll<HTMLElement>('.ion-page:not(.ion-page-invisible) .z-keys button')
    const next = [...keys].find(({ innerText }) => innerText.trim() === digits[0])
    if (next) digits.shift()
    next?.click()
    if (!digits.length || Date.now() > until) clearInterval(timer)
  }, 50)
}
