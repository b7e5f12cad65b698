/*
 * Reads a news message and lets it through only if the shared wantedNews lists ask for it.
 * Switches, vendors and categories are read first, so unwanted news is dropped before the rest is
 * looked up. The lists are consulted for each message, so a change to them takes effect with the
 * next one.
 */
import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'
import { clsNewsResponse } from '../records'
import { operation } from './operation'

/** Whose news the app shows, and of what kind. While the lists are empty it shows none of the feed's. */
export const wantedNews = { vendorCodes: [] as string[], categories: [] as string[] }

/**
 * One common code is enough, and an empty wanted list matches nothing.
 */
const anyOf = (wanted: string[], given: string[]) => given.some((code) => wanted.includes(code))

export const processNewsResponse = operation('processNewsResponse', (message: string) => {
  const text = (tag: string) => clsTradingMethod.FindValue(message, tag)
  const list = (tag: string) => text(tag).split(c.C_S_COMMA_DELIMITER)
  const news = new clsNewsResponse()
  news.Active = text(c.C_S_TAG_NEWS_ACTIVEFLAG)
  news.VendorCodes = list(c.C_S_TAG_NEWS_VENDORCODE)
  news.Categories = list(c.C_S_TAG_NEWS_CATEGORIES)
  if (news.Active === 'N') return undefined
  // Vendor and category must both match: a wanted vendor alone is not enough.
  if (!anyOf(wantedNews.vendorCodes, news.VendorCodes)) return undefined
  if (!anyOf(wantedNews.categories, news.Categories)) return undefined

  news.NewsId = text(c.C_S_TAG_NEWSID)
  news.OldToken = text(c.C_S_TAG_NEWS_OLDTOKEN)
  news.ISINs = list(c.C_S_TAG_ISIN_NO)
  news.Headline = text(c.C_S_TAG_NEWS_HEADLINE)
  news.Type = text(c.C_S_TAG_NEWSTYPE)
  news.Mode = text(c.C_S_TAG_NEWS_ERRORCODE)
  news.MsgCategory = 'NEWS'
  return news
})
