import { settings } from '@/core/settings'
import type { Numeric } from './numbers'

const fields = new Map([
  ['LASTTRADEDPRICE', 'Last Traded Price'],
  ['BIDPRICE', 'Bid Price'],
  ['OFFERPRICE', 'Offer Price'],
  ['LASTTRADEDQUANTITY', 'Last Traded Quantity'],
  ['BIDQUANTITY', 'Bid Quantity'],
  ['OFFERQUANTITY', 'Offer Quantity'],
  ['PREVIOUSCLOSE', 'Previous Close'],
  ['OPENPRICE', 'Open Price'],
  ['HIGH', 'High'],
  ['LOW', 'Low'],
  ['LIFETIMEHIGH', '52 Week High/Life Time High'],
  ['LIFETIMELOW', '52 Week Low/Life Time Low'],
  ['PREVIOUSVOLUME', 'Previous Volume'],
])

/** What an alert compares, in words; "USE_VALUE" is the fixed value that the caller hands over. */
export function getAlertType(field: string | null | undefined, value: Numeric = '') {
  const name = (field ?? '').trim().toUpperCase()
  return name === 'USE_VALUE' ? String(value) : (fields.get(name) ?? '')
}

/** The alert engine is in use. */
export const isKorvelAlert = () => settings.usesAlertEngine
