/*
 * Builds the state that the sandbox starts from: two clients who can sign in, and for the first of
 * them watchlists, fund lists, holdings, positions and a day of orders. A reset first empties the
 * shared stores and restarts the numbers, then adds the lists for everybody, then the clients, and
 * only then what belongs to the first client. Prices are worked out as parts of yesterday's close
 * or of the last price, so the data fits whatever the market shows. Symbols and contracts are
 * looked up by name, and a missing one throws and ends the reset halfway.
 */
import { clock, DAY, indianTime, momentOfDay, secondsSince1980 } from '../clock'
import { schemes } from '../corporate/schemes'
import { cancel, place, type Draft } from '../exchange/book'
import { placeWithExits } from '../exchange/families'
import { newPosition } from '../exchange/ledger'
import { restartNumbers } from '../exchange/numbers'
import { forgetPayments } from '../exchange/payments'
import { orderSip } from '../exchange/sips'
import { placeStanding } from '../exchange/standing-orders'
import { syncId, TENANT } from '../gateway/tenant'
import { indices } from '../market/indices'
import { tickOf, toTick, type Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { segments, type Segment } from '../market/segments'
import { clients, newClient, type Client } from './client'
import { EVERYBODY, preferences, watchlists, type Scrip } from './documents'
import { accountAt } from './entitlements'
import { fundLists } from './fund-lists'
import { newNotice } from './notices'
import { invest } from './practice-funds'
import { prepare } from './practice-prepared'

const PASSWORD = 'Practice@1'
const MPIN = '1234'

/**
 * Looks on NSE unless told otherwise. Throwing here names the missing symbol, where an undefined
 * instrument would only fail later on.
 */
export function share(symbol: string, segment: Segment = segments.nse): Instrument {
  const found = instruments.named(symbol, segment.id)
  if (!found) throw new Error(`There is no share ${symbol}`)
  return found
}

/**
 * The next contract to expire: a future, or the option whose strike is nearest to the price. It outlives tomorrow, so
 * that it is there in the evening too, and in every time zone.
 */
export function contract(symbol: string, segment: Segment, option: '' | 'CE' | 'PE' = ''): Instrument {
  const soon = secondsSince1980(clock.now() + 2 * DAY)
  const rows = instruments
    .bySymbol(symbol)
    .filter(
      (one) =>
        one.nSegmentId === segment.id && one.nExpiryDate > soon && !one.nSpread && one.sOptionType === option,
    )
  // One row is enough to find the underlying, since all rows share symbol and segment. Without an
  // underlying the price counts as 0, and the lowest strike is then the nearest.
  const spot = rows[0] && instruments.underlying(rows[0])
  const price = spot ? prices.last(spot) : 0
  // A future has no strike to compare, so its distance is 0 and expiry alone decides.
  const away = (one: Instrument) => (option ? Math.abs(Number(one.nStrikePrice1) - price) : 0)
  // Expiry comes first; only when two expire together is the difference 0 and the strike's
  // distance used. At a price of 25040 the strikes 24900, 25000 and 25100 are 140, 40 and 60 away,
  // so 25000 wins. The sort works on the array that filter made, not on the one from instruments.
  const [first] = rows.sort((a, b) => a.nExpiryDate - b.nExpiryDate || away(a) - away(b))
  if (!first) throw new Error(`There is no contract on ${symbol}`)
  return first
}

/** symbol | quantity | what it was bought at, as a part of yesterday's price */
const holdings = `RELIANCE|40|0.87
HDFCBANK|60|1.04
INFY|35|0.93
TCS|12|0.81
ITC|250|0.62
SBIN|120|0.78
TATAMOTORS|90|0.55
COALINDIA|150|0.71
SUNPHARMA|25|1.06
TITAN|8|0.97
NTPC|200|0.66
ZOMATO|300|1.21`

const lists: readonly [name: string, symbols: string][] = [
  ['MY STOCKS', 'RELIANCE,TCS,HDFCBANK,INFY,ICICIBANK,SBIN,ITC,LT,BHARTIARTL,MARUTI'],
  ['BANKS', 'HDFCBANK,ICICIBANK,KOTAKBANK,AXISBANK,SBIN,INDUSINDBK,BANKBARODA,PNB'],
]

/**
 * Sequence numbers start at 1 and follow the order of the list given; tokens are turned into text.
 */
const scripsOf = (list: readonly Instrument[]): Scrip[] =>
  list.map((instrument, i) => ({
    nMarketSegmentId: instrument.nMarketSegmentId,
    nToken: String(instrument.nToken),
    nSequenceNo: i + 1,
    sSettings: null,
  }))

function addList(
  owner: string,
  id: string,
  name: string,
  scrips: readonly Instrument[],
  isDefault = false,
  sSettings: string | null = null,
): void {
  const list = {
    sWatchListName: name,
    bIsPrivate: owner !== EVERYBODY,
    bIsDefault: isDefault,
    sSettings,
    scrips: scripsOf(scrips),
  }
  // The id given here takes the place of the store's random one, so a list has the same id after
  // every reset. A second list with the same id would replace the first.
  watchlists.create({ ...list, sUserId: owner, sTenantId: TENANT }, id)
}

function addWatchlists(client: Client): void {
  const owner = syncId(client)
  // The entries take the suffixes -1 and -2, and the lists further down have -3 to -5 written out.
  // Another entry here means renumbering those, or it would be overwritten. The first entry
  // becomes the default list.
  lists.forEach(([name, symbols], i) => {
    const shares = symbols.split(',').map((symbol) => share(symbol))
    addList(owner, `${client.userId}-${i + 1}`, name, shares, i === 0)
  })
  const derivatives = [
    contract('NIFTY', segments.nseFo),
    contract('BANKNIFTY', segments.nseFo),
    contract('NIFTY', segments.nseFo, 'CE'),
    contract('NIFTY', segments.nseFo, 'PE'),
    contract('USDINR', segments.nseCurrency),
    contract('GOLD', segments.mcx),
    contract('CRUDEOIL', segments.mcx),
  ]
  addList(owner, `${client.userId}-3`, 'F&O', derivatives)
  const many = instruments.lasting.filter(
    ({ nSegmentId, sSeries }) => nSegmentId === segments.nse.id && sSeries === 'EQ',
  )
  addList(owner, `${client.userId}-4`, 'TWO HUNDRED', many.slice(0, 200))
  addList(owner, `${client.userId}-5`, 'EMPTY', [])
}

function addGlobalLists(): void {
  // An index that is missing from indices is passed over silently, but a member without an
  // instrument in the index's segment throws.
  for (const index of indices.filter(({ name }) => ['NIFTY 50', 'NIFTY BANK', 'SENSEX'].includes(name))) {
    const shares = index.members.map(({ company }) => share(company.symbol, index.segment))
    const isFirst = index.name === 'NIFTY 50'
    // Nobody has counted those who follow the last one.
    const settings = index.name === 'SENSEX' ? null : JSON.stringify({ subCount: isFirst ? 125_000 : 8400 })
    addList(EVERYBODY, `GLOBAL-${index.token}`, index.name, shares, isFirst, settings)
  }
}

/** What ZOLT01 brought along and has done today. It all goes through the exchange, so orders, trades and funds agree. */
function trade(client: Client): void {
  const { ledger } = client
  // Holdings and positions are written straight into the ledger, ahead of the orders: 50 of the
  // 250 ITC and 10 of the 40 RELIANCE are offered for sale further down.
  for (const row of holdings.split('\n')) {
    const [symbol = '', quantity, part] = row.split('|')
    const instrument = share(symbol)
    // The last column sets the cost: with a close of 1000, 0.87 gives an average price of 870, a
    // gain of 130 a share, while 1.04 gives 1040, a loss of 40.
    ledger.holdings.push({
      instrument,
      quantity: Number(quantity),
      averagePrice: toTick(instrument, prices.close(instrument) * Number(part)),
    })
  }
  const future = contract('NIFTY', segments.nseFo)
  const put = contract('BANKNIFTY', segments.nseFo, 'PE')
  // Lots are signed: 2 is a long future, -1 a put that was sold. The future was opened below the
  // close and the put above it, so both stood in profit at yesterday's close.
  for (const [instrument, lots, part] of [
    [future, 2, 0.992],
    [put, -1, 1.2],
  ] as const) {
    const close = prices.close(instrument)
    const opened = toTick(instrument, close * part)
    ledger.positions.push(
      newPosition(instrument, 'CARRYFORWARD', lots * instrument.nRegularLot, opened, close),
    )
  }

  const market = { type: 'RL-MKT', price: 0 } as const
  // The draft is spread after the market defaults, so an order that names its own type and price
  // replaces them; the others go in at market with price 0.
  const order = (draft: Omit<Draft, 'type' | 'price'> & Partial<Draft>) =>
    place(client, { ...market, ...draft })
  const near = (instrument: Instrument, part: number) => toTick(instrument, prices.last(instrument) * part)

  order({ instrument: share('TATASTEEL'), side: 'BUY', product: 'INTRADAY', quantity: 100 })
  order({ instrument: share('WIPRO'), side: 'BUY', product: 'DELIVERY', quantity: 20 })
  order({ instrument: share('ITC'), side: 'SELL', product: 'DELIVERY', quantity: 50 })
  const currency = contract('USDINR', segments.nseCurrency)
  // Equal and opposite orders in one contract: once both have traded, the net quantity is 0.
  order({ instrument: currency, side: 'BUY', product: 'INTRADAY', quantity: 5 })
  order({ instrument: currency, side: 'SELL', product: 'INTRADAY', quantity: 5 })

  const infosys = share('INFY')
  // The limit lies 4% under the last price, so this purchase waits instead of trading at once.
  order({
    instrument: infosys,
    side: 'BUY',
    product: 'DELIVERY',
    quantity: 10,
    type: 'RL',
    price: near(infosys, 0.96),
  })
  const reliance = share('RELIANCE')
  const trigger = near(reliance, 0.95)
  // The limit lies 20 ticks under the trigger, which leaves the sale room to trade in a falling
  // market. With a tick of 0.05 and a trigger of 950 it is 949.
  const stop = { type: 'SL', trigger, price: toTick(reliance, trigger - 20 * tickOf(reliance)) } as const
  order({ instrument: reliance, side: 'SELL', product: 'DELIVERY', quantity: 10, ...stop })
  const sbi = share('SBIN')
  // The limit 3% under the last price keeps the order open, so that there is something left to
  // cancel; at market it could have traded already.
  cancel(
    client,
    order({
      instrument: sbi,
      side: 'BUY',
      product: 'INTRADAY',
      quantity: 25,
      type: 'RL',
      price: near(sbi, 0.97),
    }),
  )
  // More than the client can pay.
  order({ instrument: share('MRF'), side: 'BUY', product: 'DELIVERY', quantity: 50 })

  const bank = share('HDFCBANK')
  // For a purchase both exits lie below the price, the limit under its trigger: at 1000 they are
  // 970 and 968.
  const exits = { stopTrigger: near(bank, 0.97), stopPrice: near(bank, 0.968) }
  placeWithExits(client, { instrument: bank, side: 'BUY', product: 'COVER', quantity: 15, ...market }, exits)
  const lt = share('LT')
  placeWithExits(
    client,
    { instrument: lt, side: 'BUY', product: 'BRACKET', quantity: 5, ...market },
    { stopTrigger: near(lt, 0.97), stopPrice: near(lt, 0.968), profitPrice: near(lt, 1.04) },
  )
  const titan = share('TITAN')
  placeStanding(
    client,
    {
      instrument: titan,
      side: 'BUY',
      product: 'DELIVERY',
      quantity: 4,
      type: 'RL',
      price: near(titan, 0.95),
    },
    20,
  )
  investMonthly(client)
}

/** A plan that has bought three times; those shares are among the holdings. */
function investMonthly(client: Client): void {
  const instrument = share('NTPC')
  const { year, month, day: today } = indianTime(clock.now())
  // On the 5th or later this month's instalment has been made, before that last month's is the
  // latest. On 3 March the three fall in December, January and February; on 5 March in January,
  // February and March.
  const latest = today >= 5 ? 0 : 1
  const fifth = (monthsAgo: number) => {
    // Date.UTC counts months from 0 and carries negative ones into the year before: three months
    // before January is -3, which is October. Reading the date back in UTC keeps the machine's
    // time zone out of it.
    const day = new Date(Date.UTC(year, month - 1 - monthsAgo, 5))
    return `05-${String(day.getUTCMonth() + 1).padStart(2, '0')}-${day.getUTCFullYear()}`
  }
  const plan = orderSip(client, {
    instrument,
    side: 'BUY',
    by: 'VALUE',
    size: 2000,
    capPrice: 0,
    frequency: 'MONTHLY',
    weekday: '',
    start: fifth(latest + 2),
    date: 5,
    instalments: 24,
  })
  plan.status = 'RUNNING'
  // Past instalments are written onto the plan directly, oldest first, without placing orders. A
  // price is 0.99 of the close less 0.02 for each month back, and only whole shares are bought:
  // 2000 at 330 gives 6.
  plan.done = [latest + 2, latest + 1, latest].map((monthsAgo) => {
    const price = toTick(instrument, prices.close(instrument) * (0.99 - monthsAgo / 50))
    const traded = Math.floor(plan.size / price)
    return { at: momentOfDay(fifth(monthsAgo)) ?? 0, ordered: traded, traded, price, remarks: '' }
  })
}

/** Puts both practice clients, their lists and their accounts back to the beginning. */
export function resetClients(): void {
  clients.clear()
  watchlists.clear()
  preferences.clear()
  // This has to come before anything below draws a number, or the new data would carry on from the
  // old count.
  restartNumbers()
  forgetPayments()
  fundLists.reset()
  addGlobalLists()
  const asha = clients.add(
    newClient(
      {
        userId: 'ZOLT01',
        name: 'Asha Rao',
        mobile: '9820012310',
        email: 'asha@practice.example',
        pan: 'ABCPR1234K',
        address: '14 Lake View Road, Powai, Mumbai 400076',
        born: '14-08-1988',
        code: '1001',
        banks: [
          { id: 'B1', name: 'Practice Bank', account: '50100012345678', ifsc: 'PRAC0000001' },
          { id: 'B2', name: 'Deccan Bank', account: '002201567890', ifsc: 'DECC0000022' },
        ],
        depository: accountAt('CDSL', '01234567'),
        password: PASSWORD,
        mpin: MPIN,
        biometrics: true,
      },
      1_500_000,
    ),
  )
  // This client gets cash and a bank account, but no watchlists, holdings or orders, and so shows
  // how an account looks at the start.
  clients.add(
    newClient(
      {
        userId: 'ZOLT02',
        name: 'Vikram Mehta',
        mobile: '9820012320',
        email: 'vikram@practice.example',
        pan: 'ABCPM5678L',
        address: '3 Hill Street, Pune 411001',
        born: '02-01-1995',
        code: '1002',
        banks: [{ id: 'B1', name: 'Practice Bank', account: '50100087654321', ifsc: 'PRAC0000001' }],
        depository: accountAt('CDSL', '07654321'),
        password: PASSWORD,
        mpin: MPIN,
      },
      100_000,
    ),
  )
  // Already accepted, so it counts as answered and stays as history only.
  asha.notices.push(
    newNotice({
      title: 'Rights and obligations',
      text: '<p>Your broker and you follow the rules of the exchanges.</p>',
      answers: [{ answer: 'ACCEPT', at: clock.now() - 90 * DAY }],
    }),
  )
  addWatchlists(asha)
  fundLists.add(asha.userId, 'MY FUNDS', schemes.filter(({ option }) => option === 'G').slice(2, 7))
  trade(asha)
  invest(asha)
  prepare(asha)
}
