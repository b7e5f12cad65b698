/*
 * Serves the pages on which a client releases shares for sale or takes that release back. A GET
 * reads the request and shows it as a question, whose form carries the plain query along in a
 * hidden field. The POST to the same path reads that field again, so this module keeps nothing
 * between the two. Only the answer "yes" reaches the function that acts, and its outcomes become a
 * result object on the page's window.
 */
import type { Client } from '../accounts/client'
import { sessions } from '../accounts/sessions'
import { authorise, canRevoke, coverOf, revoke } from '../exchange/authorisations'
import { nextNumber } from '../exchange/numbers'
import { fieldsOf, listOf, numberOf, textOf } from '../gateway/gateway'
import type { Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { decoded, escaped, formOf, page, pageAt, scriptValue } from './page'

interface Wanted {
  share: Instrument
  quantity: number
}

interface Request {
  client: Client
  wanted: Wanted[]
  /** By which the app asks for the outcome later, when it cannot read this page. */
  id: string
  isAfterMarket: boolean
}

/** Who asks for what. The session stands for the client, whatever name the address gives. */
function read(fields: URLSearchParams): Request | undefined {
  const session = sessions.findByFeedToken(fields.get('sessionID') ?? '')
  let details: unknown
  try {
    // The first "&" of a name would end the field, so it travels as another sign.
    details = JSON.parse((fields.get('ScripDetails') ?? '').replaceAll('~', '&'))
  } catch {
    return undefined
  }
  // The first share found for an ISIN is taken. An entry without one drops out silently, so
  // neither the question nor the result mentions it.
  const wanted = listOf(details).flatMap((one) => {
    const { ISIN, Quantity } = fieldsOf(one)
    const [share] = instruments.byIsin(textOf(ISIN))
    return share ? [{ share, quantity: numberOf(Quantity) }] : []
  })
  // A request needs both a session and at least one share that was found; otherwise the callers
  // answer with nothing().
  return session && wanted.length
    ? {
        client: session.client,
        wanted,
        id: fields.get('ReqId') ?? '',
        isAfterMarket: fields.get('amo') === 'Y',
      }
    : undefined
}

const rows = (wanted: readonly Wanted[]) =>
  `<ul>${wanted.map(({ share, quantity }) => `<li>${escaped(share.sSecurityDesc)}: ${quantity}</li>`).join('')}</ul>`

const question = (title: string, text: string, query: string, wanted: readonly Wanted[]) =>
  page(
    title,
    `<p>${text}</p>${rows(wanted)}
<form method="post">
<input type="hidden" name="query" value="${escaped(query)}">
<button name="answer" value="yes">Authorise</button>
<button name="answer" value="no">Refuse</button>
</form>`,
  )

/** The app looks for the answer in the page itself. */
const answer = (title: string, result: object) =>
  page(title, `<p>You can close this page.</p><script>window.edisResult = ${scriptValue(result)}</script>`)

const nothing = () => page('Depository', '<p>This request is not valid any more.</p>')
const refused = () => answer('Depository', { Status: 'Failed', status: 'failed', RefNum: '', BlkQty: 0 })

interface Outcome extends Wanted {
  /** Of what was done; empty when it could not be. */
  ref: string
}

/**
 * More than is there cannot be released. An after-market request is made without a summary, so it may name shares
 * that are released already.
 */
function release({ client, wanted, id, isAfterMarket }: Request): Outcome[] {
  // One number for the whole request, shared by the authorisations of all its shares.
  const request = nextNumber('authorisation')
  return wanted.map(({ share, quantity }) => {
    const { held, approved } = coverOf(client.ledger, share)
    // With 10 held and 4 approved, 6 more can be released but not 7. After market the limit is the
    // full 10.
    const most = isAfterMarket ? held : held - approved
    const fits = quantity > 0 && quantity <= most && share.sSymbol !== client.depositoryRules.refuses
    // Only what is not approved yet is added. An after-market request for 8, with 10 held and 4
    // approved, adds 6, while its outcome still says 8.
    const added = Math.min(quantity, held - approved)
    const asked = {
      isin: share.sISINCode,
      quantity: added,
      value: added * prices.close(share),
      request,
      requestId: id,
    }
    // Nothing is authorised for a share that does not fit; its empty ref is how report() knows.
    return { share, quantity, ref: fits ? authorise(client, asked).ref : '' }
  })
}

function takeBack({ client, wanted }: Request): Outcome[] {
  return wanted.map(({ share, quantity }) => {
    const { approved } = coverOf(client.ledger, share)
    // The limit here is what is approved, not what is held, and the ledger must allow the
    // revocation too. A share that fails either test is left as it was.
    const fits = quantity > 0 && quantity <= approved && canRevoke(client.ledger, share)
    if (fits) revoke(client, share.sISINCode, quantity)
    return { share, quantity, ref: fits ? nextNumber('authorisation') : '' }
  })
}

/**
 * One share that went through makes the whole result a success, with its ref and quantity at the
 * top. The list then gives the status of each share, with a Qty of 0 for those that failed. If
 * none went through, the app gets the same answer as for a refusal.
 */
function report(outcomes: readonly Outcome[]) {
  const first = outcomes.find(({ ref }) => ref)
  if (!first) return refused()
  return answer('Done', {
    Status: 'Success',
    status: 'success',
    RefNum: first.ref,
    BlkQty: first.quantity,
    ScripDetails: JSON.stringify(
      outcomes.map(({ share, quantity, ref }) => ({
        ISIN: share.sISINCode,
        Status: ref ? 'Success' : 'Failed',
        Qty: ref ? quantity : 0,
        RefNo: ref,
      })),
    ),
  })
}

export const routes = [
  pageAt('edis', ({ query }) => {
    // The whole query comes as one Base64 text. The form gets it decoded, so the POST can read
    // both kinds of request alike.
    const plain = decoded(query.enct)
    const request = read(new URLSearchParams(plain))
    if (!request) return nothing()
    return question('Depository', 'Release these shares for sale today?', plain, request.wanted)
  }),
  pageAt('edis/revoke', ({ query }) => {
    // These fields come unencoded in the address, so they only need to be joined into one query
    // text again.
    const fields = new URLSearchParams(query)
    const request = read(fields)
    if (!request) return nothing()
    return question(
      'Depository',
      'Take back your leave to sell these shares?',
      fields.toString(),
      request.wanted,
    )
  }),
  ...(
    [
      ['edis', release],
      ['edis/revoke', takeBack],
    ] as const
  ).map(([path, act]) =>
    pageAt(
      path,
      (call) => {
        const fields = formOf(call)
        const request = read(new URLSearchParams(fields.get('query') ?? ''))
        if (!request) return nothing()
        // Any other answer, or none, counts as a refusal and changes nothing.
        return fields.get('answer') === 'yes' ? report(act(request)) : refused()
      },
      'POST',
    ),
  ),
]
