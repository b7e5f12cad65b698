import type { ScreenName } from '@/ui/stack'
import { ParamService } from './param-service'

/** The name that the side menu gives a screen, if it was opened from there. */
export function menuTitle(screen: ScreenName, otherwise: string) {
  const { displayName, menuUrl } = ParamService.dynamicMenu ?? {}
  const isOwn = String(menuUrl).replace(/^\//, '') === screen
  return (isOwn && displayName) || otherwise
}
