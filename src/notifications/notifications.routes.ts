import { handover } from '@/core/browser/handover'
import { route, type NoParams } from '@/ui/stack'
import type { AnnouncementItem, SectorNewsItem } from './public/sector-news'

declare module '@/ui/stack/routes' {
  interface Screens {
    recommendation: { orderNumber?: string }
    messages: NoParams
    'in-app-notifications': NoParams
    marketnews: NoParams
    'marketnews-lookup': NoParams
  }
}

route('recommendation', () => import('./hub/recommendation.page.vue'))
route('in-app-notifications', () => import('./preferences/in-app-notifications.page.vue'))
route('messages', () => import('./messages/messages.page.vue'))
route('marketnews', () => import('./news/marketnews.page.vue'))
route('marketnews-lookup', () => import('./news/marketnews-lookup.page.vue'))

/** "HotPursuit" is the news of holdings and of trending scrips. */
export type NewsMode = 'HotPursuit' | 'News' | 'Announcement'

/** What the search looks through: its own lists for "HotPursuit", otherwise those of the screen that opens it. */
interface SearchedNews {
  mode: NewsMode
  sectorNews?: readonly SectorNewsItem[]
  announcements?: readonly AnnouncementItem[]
}

/** Opens the news search. */
export const newsSearch = handover<'marketnews-lookup', SearchedNews>('marketnews-lookup')
