import { expect, test } from '../script-errors'

interface Case {
  /** What comes up where the finger is; nothing leaves the tapped button there. */
  comesUp?: string
  /** The first tap is beside a sheet, which closes it. This lies behind it. */
  behind?: string
  /** How long either takes. */
  after?: number
  /** How long the client sees it before the second tap. */
  seen?: number
  /** How far away the second tap is. */
  away?: number
  /** How far the finger scrolls before it. */
  scrolls?: number
  /** How many taps follow the first. A busy page gets their touches before their clicks. */
  taps?: number
  /** Whether the back key is pressed before it. */
  backKey?: boolean
  /** Both are clicks of a mouse. As which of a double click the browser counts the second. */
  mouse?: 1 | 2
  counts: boolean
}

const cases: Record<string, Case> = {
  'on the same button': { counts: true },
  'on what has just come up': { comesUp: 'Confirm Order', counts: false },
  'and a third on it, while the page is busy,': { comesUp: 'Confirm Order', taps: 2, counts: false },
  'on what has been in view for a moment': { comesUp: 'Confirm Order', seen: 600, counts: true },
  'on what came up late': { comesUp: 'Confirm Order', after: 300, seen: 200, counts: false },
  'on what lay behind a sheet': { behind: 'Row', after: 300, seen: 200, counts: true },
  'too soon on what lay behind a sheet': { behind: 'Row', counts: false },
  'on what came up when a sheet closed': {
    behind: 'Row',
    comesUp: 'Confirm Order',
    after: 300,
    seen: 200,
    counts: false,
  },
  'elsewhere on it': { comesUp: 'Confirm Order', away: 100, counts: true },
  'on what has been scrolled there': { comesUp: 'Confirm Order', scrolls: 100, counts: true },
  'on the next "Back"': { comesUp: 'Back', counts: true },
  'on what comes up after the back key': {
    comesUp: 'Confirm Order',
    after: 100,
    backKey: true,
    counts: false,
  },
  'with a mouse': { comesUp: 'Confirm Order', mouse: 1, counts: true },
  'of a double click': { comesUp: 'Confirm Order', after: 100, seen: 350, mouse: 2, counts: false },
  'of a double click on the same button': { mouse: 2, counts: true },
  'of a double click that began on a disabled button elsewhere': {
    comesUp: 'Confirm Order',
    away: 100,
    mouse: 2,
    counts: true,
  },
  'of a double click beside a sheet': { behind: 'Row', mouse: 2, counts: false },
  'of a double click on the next "Back"': { comesUp: 'Back', mouse: 2, counts: true },
}

for (const [name, given] of Object.entries(cases))
  test(`a second tap ${name} ${given.counts ? 'counts' : 'is dropped'}`, async ({ page }) => {
    await page.goto('/')
    const tapped = await page.evaluate(
      async ({ comesUp, behind, after = 0, seen = 0, away = 0, scrolls, taps = 1, backKey, mouse }: Case) => {
        window.harness.dropImpatientTaps()
        const tapped: string[] = []
        const show = (name: string) => {
          const button = document.createElement('button')
          button.ariaLabel = name
          button.style = 'position: fixed; inset: 200px 0 auto; height: 50px; z-index: 100000'
          button.onclick = () => {
            tapped.push(name)
            if (tapped.length > 1) return
            const change = () => {
              if (behind) button.remove()
              if (comesUp) show(comesUp)
            }
            if (after) setTimeout(change, after)
            else change()
          }
          // As a sheet's own element has it, which takes the taps beside the sheet.
          if (behind) Object.assign(button, { backdropDismiss: true })
          document.body.append(button)
        }
        const clientY = 225
        const target = () => document.elementFromPoint(100, clientY)!
        const touch = (from: number, to = from) => {
          for (const [type, clientX] of Object.entries({ touchstart: from, touchend: to })) {
            // Not every engine has a constructor for touches.
            const event = Object.assign(new Event(type), { changedTouches: [{ clientX, clientY }] })
            window.dispatchEvent(event)
          }
        }
        const tap = (clientX: number, times = 1, detail = 1) => {
          for (let i = 0; i < times && !mouse; i++) touch(clientX)
          const at = { bubbles: true, cancelable: true, detail, clientX, clientY }
          for (let i = 0; i < times; i++) target().dispatchEvent(new MouseEvent('click', at))
        }
        if (behind) show(behind)
        show('Place Order')
        tap(100)
        if (backKey) window.harness.pressBack()
        if (after + seen) await new Promise((resolve) => setTimeout(resolve, after + seen))
        if (scrolls) touch(100, 100 + scrolls)
        tap(100 + away, taps, mouse)
        return tapped
      },
      given,
    )
    expect(tapped).toEqual([
      'Place Order',
      ...(given.counts ? [given.comesUp ?? given.behind ?? 'Place Order'] : []),
    ])
  })

test('a tap is dropped on what comes up after the client has tapped a busy button for long', async ({
  page,
}) => {
  await page.goto('/')
  await page.clock.install()
  await page.evaluate(() => {
    window.harness.dropImpatientTaps()
    document.body.innerHTML =
      '<button onclick="disabled = true" style="width: 200px; height: 50px">Proceed</button>'
  })
  for (let second = 0; second < 12; second++) {
    await page.touchscreen.tap(100, 25)
    await page.clock.runFor(1000)
  }
  await page.evaluate(() => {
    document.body.innerHTML =
      '<button onclick="textContent = `Sent`" style="width: 200px; height: 50px">Confirm bid</button>'
  })
  await page.clock.runFor(30)
  await page.touchscreen.tap(100, 25)
  await expect(page.getByRole('button')).toHaveText('Confirm bid')
})

test('a tap on what the back key uncovers counts at once', async ({ page }) => {
  const settled = () => page.evaluate(() => window.harness.settled())
  await page.goto('/')
  await settled()
  await page.evaluate(() => window.harness.dropImpatientTaps())
  const open = page.getByRole('button', { name: 'Open' })
  await open.tap()
  await settled()
  await page.goBack()
  await settled()
  await open.tap()
  await settled()
  expect(await page.evaluate(() => window.harness.depth.value)).toBe(2)
})

test('a tap is dropped on what a busy overlay has covered, also after the back key', async ({ page }) => {
  await page.goto('/')
  const taps = await page.evaluate(async () => {
    window.harness.dropImpatientTaps()
    const button = document.createElement('button')
    button.style = 'width: 200px; height: 50px'
    let taps = 0
    button.onclick = () => taps++
    document.querySelector('ion-router-outlet')!.replaceChildren(button)
    const tap = () => {
      const at = { bubbles: true, cancelable: true, detail: 1, clientX: 100, clientY: 25 }
      dispatchEvent(Object.assign(new Event('touchstart'), { changedTouches: [at] }))
      document.elementFromPoint(100, 25)!.dispatchEvent(new MouseEvent('click', at))
    }
    tap()
    const busy = window.harness.busy()
    await busy.shown
    window.harness.pressBack()
    await busy.close()
    tap()
    return taps
  })
  expect(taps).toBe(1)
})
