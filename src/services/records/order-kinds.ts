import type { OrderType, Product } from '@/core/constants'
import { text, texts, type Kind } from '@/core/kinds'

// One that the app doesn't know stays as it came: its order must still be shown, and can be cancelled.

export const orderType = text as Kind<OrderType | ''>
export const product = text as Kind<Product | ''>
export const products = texts as Kind<Product[]>
