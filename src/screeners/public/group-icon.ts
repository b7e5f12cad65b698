import {
  barChartOutline,
  layersOutline,
  podiumOutline,
  searchOutline,
  trendingUpOutline,
} from 'ionicons/icons'
import type { ScreenerGroupRow } from '@/services/records'

/** By the names that the gateway gives the kinds of pictures. */
const icons = new Map([
  ['price', trendingUpOutline],
  ['volume', barChartOutline],
  ['oi', layersOutline],
  ['market', podiumOutline],
])

export const iconOf = ({ ImagePath }: ScreenerGroupRow) => icons.get(ImagePath) ?? searchOutline
