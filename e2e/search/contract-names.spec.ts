/*
 * Takes the names of the contracts in a watchlist and searches for each of them, then for an
 * option and a future in other spellings. The whole test is declared twice, once with the scrip
 * master on the device and once without it, so both ways of searching must understand the same
 * texts.
 */
import { begin, expect, screen, test } from '../app'
import { showList } from '../watchlist-lists/steps'
import { masterInstalled, openSearch } from './steps'

for (const scripMaster of [true, false]) {
  test.describe(scripMaster ? 'on the device' : 'at the gateway', () => {
    test.use({ scripMaster })

    test('a contract is found under the name that the app shows, and as it is spoken', async ({ page }) => {
      test.slow()
      await begin(page)
      await showList(page, 'F&O')
      const rows = screen(page).locator('.z-rows li')
      // `evaluateAll` does not wait for rows, so the full list has to be there before the names
      // are read.
      await expect(rows).toHaveCount(7)
      const names = await rows.evaluateAll((all) =>
        all.map((row) =>
          [...row.querySelectorAll('.z-name b, .z-name i')].map((part) => part.textContent).join(' '),
        ),
      )
      await openSearch(page)
      if (scripMaster) await masterInstalled(page)

      const hits = screen(page).locator('.hit .z-name')
      const finds = async (text: string, name: string) => {
        // Emptying the box first removes the hits of the previous search, which could otherwise
        // pass for the new ones.
        await screen(page).getByRole('searchbox').fill('')
        await expect(hits).toHaveCount(0)
        await screen(page).getByRole('searchbox').fill(text)
        // "NIFTY 29 DEC FUT" in the list is "NIFTY 29DEC'26 FUT" among the hits.
        const [symbol, day, month, ...rest] = name.split(' ')
        await expect(hits.first()).toHaveText(
          new RegExp(`^${symbol} ?${day}${month}'\\d\\d ${rest.join(' ')}`),
        )
      }
      for (const name of names) await finds(name, name)

      const option = names.find((name) => name.endsWith(' CE'))!
      await finds(option, option)
      // Cuts day, month, year and strike out of the hit, such as "29DEC'26 24000", which is then
      // searched as "nifty 29DEC'26 24000.00 ce".
      const [spelling] = /\d\d[A-Z]{3}'\d\d \d+/.exec((await hits.first().textContent())!)!
      await finds(`nifty ${spelling}.00 ce`, option)

      const future = names[0]!
      const [, day, month] = future.split(' ')
      // The year merely completes a date that can be parsed: "DEC" becomes "December". `Number`
      // drops a leading zero from the day, so "05" is searched as "5".
      const spokenMonth = new Date(`1 ${month} 2000`).toLocaleString('en', { month: 'long' })
      await finds(`nifty ${Number(day)} ${spokenMonth} future`, future)
    })
  })
}
