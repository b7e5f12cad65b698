import type { Page } from '@playwright/test'

/**
 * Drags with a finger, which lifts when `meanwhile` has ended. A step takes some 50 ms. Playwright has no API for touch
 * gestures, so the events go through the DevTools protocol.
 */
export async function drag(
  page: Page,
  from: [x: number, y: number],
  to: [x: number, y: number],
  meanwhile?: () => Promise<unknown>,
  steps = 12,
) {
  const touch = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', points: { x: number; y: number }[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints: points })
  await send('touchStart', [{ x: from[0], y: from[1] }])
  for (let i = 1; i <= steps; i++) {
    const [x, y] = [0, 1].map((axis) => from[axis]! + ((to[axis]! - from[axis]!) * i) / steps) as [
      number,
      number,
    ]
    await send('touchMove', [{ x, y }])
    await page.waitForTimeout(16)
  }
  await meanwhile?.()
  await send('touchEnd', [])
}
