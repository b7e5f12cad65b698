import { settings } from '@/core/settings'
import type { Numeric } from '../figures/numbers'

/** A figure that an alert can watch or compare with: its name at the alert engine, and in words. */
export interface AlertField {
  value: string
  text: string
  /** A price is compared with prices, a quantity with volumes, the fixed value with both. */
  kind: 'PRICE' | 'VOLUME' | 'BOTH'
  /** Offered by brokers without the alert engine too. */
  isBasic: boolean
}

export const USE_VALUE = 'USE_VALUE'

const field =
  (kind: AlertField['kind'], isBasic = false) =>
  (value: string, text: string): AlertField => ({ value, text, kind, isBasic })

export const watchedFields: readonly AlertField[] = [
  field('PRICE', true)('LASTTRADEDPRICE', 'Last Traded Price'),
  field('PRICE')('BIDPRICE', 'Bid Price'),
  field('PRICE')('OFFERPRICE', 'Offer Price'),
  field('VOLUME')('LASTTRADEDQUANTITY', 'Last Traded Quantity'),
  field('VOLUME')('BIDQUANTITY', 'Bid Quantity'),
  field('VOLUME')('OFFERQUANTITY', 'Offer Quantity'),
]

export const comparedFields: readonly AlertField[] = [
  field('PRICE')('PREVIOUSCLOSE', 'Previous Close'),
  field('PRICE')('OPENPRICE', 'Open Price'),
  field('PRICE')('HIGH', 'High'),
  field('PRICE')('LOW', 'Low'),
  field('PRICE', true)('LIFETIMEHIGH', '52 Week High/Life Time High'),
  field('PRICE', true)('LIFETIMELOW', '52 Week Low/Life Time Low'),
  field('VOLUME')('PREVIOUSVOLUME', 'Previous Volume'),
  field('BOTH', true)(USE_VALUE, 'Use Value'),
]

/** Stored alerts spell the names of fields in more than one way. */
export const fieldName = (stored: string | null | undefined) => (stored ?? '').trim().toUpperCase()

const texts = new Map([...watchedFields, ...comparedFields].map(({ value, text }) => [value, text]))

/** What an alert compares, in words; "USE_VALUE" is the fixed value that the caller hands over. */
export function getAlertType(stored: string | null | undefined, value: Numeric = '') {
  const name = fieldName(stored)
  return name === USE_VALUE ? String(value) : (texts.get(name) ?? '')
}

/** Whether an alert watches a quantity, whose fixed value travels as it is and not in paise. */
export const watchesQuantity = (stored: string | null | undefined) =>
  watchedFields.some(({ value, kind }) => kind === 'VOLUME' && value === fieldName(stored))

/** The alert engine is in use. */
export const isKorvelAlert = () => settings.usesAlertEngine
