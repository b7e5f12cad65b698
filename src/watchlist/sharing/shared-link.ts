import { CommonMethods } from '@/core/common'
import type { WatchlistProfileEntry } from '@/core/records'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { build } from '@/core/state/build'
import { playStoreWebPage } from '@/shell/public/broker/app-stores'

/** Who has no app yet is led to it. */
const storePages = () => ({
  android_url: d.AppPackageName ? playStoreWebPage() : `${build.playStore}/store/apps`,
  ios_url: `${build.appStore}/in/app/${settings.iosAppId.trim()}`,
})

/** A link that opens the list in somebody else's app, where it can be taken over. */
export function linkTo(list: WatchlistProfileEntry, sharer: string) {
  const { nTenantId, nWatchListId, sCreatedBy, bIsDefault, bIsPrivate } = list
  const shared = {
    data: {
      nTenantId,
      nWatchListId,
      sCreatedBy,
      bIsDefault,
      bIsPrivate,
      sWatchListName: sharer,
      sRedirectUrl: 'create-watch-list-global',
    },
    headers: { nTenantId: g.ComId, ...storePages() },
  }
  const page = settings.watchlistSharing?.storeUrl || `${g.Nontransactional}${g.versionId}/redirect`
  const data = CommonMethods.TripleDESEncrypt(asciiJson(shared))
  if (!data) throw new Error('The link could not be encrypted')
  return `${g.URL}/${page}?data=${encodeURIComponent(data)}`
}

/** The encryption takes single bytes only; names are written in every script. */
const asciiJson = (value: object) =>
  JSON.stringify(value).replace(
    /[^\0-\x7f]/g,
    (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
