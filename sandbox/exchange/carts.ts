import { clock } from '../clock'
import { nextNumber } from './numbers'

/** Orders that somebody has prepared; what is in them is the app's business until they are placed. */
export interface Cart {
  id: string
  name: string
  orders: unknown[]
  createdBy: string
  modifiedBy: string
  modifiedAt: number
  timesPlaced: number
}

export const newCart = (name: string, orders: unknown[], owner: string): Cart => ({
  id: nextNumber('cart'),
  name,
  orders,
  createdBy: owner,
  modifiedBy: owner,
  modifiedAt: clock.now(),
  timesPlaced: 0,
})
