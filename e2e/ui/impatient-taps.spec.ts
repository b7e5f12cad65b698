import { expect, test } from '@playwright/test'

type Pointer = 'touch' | 'mouse'
interface Case {
  /** What comes up where the finger is; nothing leaves the tapped button there. */
  comesUp?: string
  /** How long the client sees it before the second tap. */
  seen?: number
  /** How far away the second tap is. */
  away?: number
  pointer?: Pointer
  counts: boolean
}

const cases: Record<string, Case> = {
  'on the same button': { counts: true },
  'on what has just come up': { comesUp: 'Confirm Order', counts: false },
  'on what has been in view for a moment': { comesUp: 'Confirm Order', seen: 600, counts: true },
  'elsewhere on it': { comesUp: 'Confirm Order', away: 100, counts: true },
  'on the next "Back"': { comesUp: 'Back', counts: true },
  'with a mouse': { comesUp: 'Confirm Order', pointer: 'mouse', counts: true },
}

for (const [name, given] of Object.entries(cases))
  test(`a second tap ${name} ${given.counts ? 'counts' : 'is dropped'}`, async ({ page }) => {
    await page.goto('/')
    const tapped = await page.evaluate(async ({ comesUp, seen = 0, away = 0, pointer = 'touch' }: Case) => {
      window.harness.dropImpatientTaps()
      const tapped: string[] = []
      const show = (name: string) => {
        const button = document.createElement('button')
        button.ariaLabel = name
        button.style = 'position: fixed; inset: 200px 0 auto; height: 50px; z-index: 100000'
        button.onclick = () => {
          tapped.push(name)
          if (comesUp && tapped.length === 1) show(comesUp)
        }
        document.body.append(button)
      }
      const tap = (clientX: number, pointerType: Pointer) => {
        const at = { bubbles: true, cancelable: true, clientX, clientY: 225, pointerType }
        const target = document.elementFromPoint(clientX, 225)!
        for (const type of ['pointerdown', 'click']) target.dispatchEvent(new PointerEvent(type, at))
      }
      show('Place Order')
      tap(100, 'touch')
      if (seen) await new Promise((resolve) => setTimeout(resolve, seen))
      tap(100 + away, pointer)
      return tapped
    }, given)
    expect(tapped).toEqual(['Place Order', ...(given.counts ? [given.comesUp ?? 'Place Order'] : [])])
  })
