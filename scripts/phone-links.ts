import { NONTRANSACTIONAL } from '../src/core/constants/service-paths.ts'

/** The page to which a shared watchlist links; the phones open the app instead. */
export function watchlistLink(settings: Record<string, string | undefined>) {
  const { VITE_ZOLT_SERVER, VITE_ZOLT_API_VERSION = 'v1', VITE_ZOLT_SHARE_PAGE } = settings
  const page = VITE_ZOLT_SHARE_PAGE || `${NONTRANSACTIONAL}${VITE_ZOLT_API_VERSION}/redirect`
  return new URL(`${VITE_ZOLT_SERVER}/${page}`)
}
