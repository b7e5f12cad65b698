import { HttpService } from '@/core/http'
import { settings } from '@/core/settings'
import { g } from '@/core/state'

/** Returns a text file of the broker's content server, and rejects when it cannot be loaded. */
export const fetchContentFile = (name: string) =>
  HttpService.getStaticFile(`${settings.contentServer}${g.SubLocalComId || g.LocalComId}${name}`)
