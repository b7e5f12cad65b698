/*
 * Keeps the app's preferences and watchlists in step with the documents stored for each client.
 * The app sends the time of its last sync for each kind of document and gets what has changed
 * since. The open route serves what is common to the whole tenant, and the secured ones work on
 * documents whose owner is the signed-in client's syncId. A change names the document's id and the
 * version the app last saw, and one that conflicts is answered with 409. Bodies are reduced to
 * known fields before they reach the store.
 */
import {
  APPSYNC_BY_TENANT_URL,
  APPSYNC_BY_USER_URL,
  APPSYNC_USERPREFERENCE_URL,
  APPSYNC_WATCHLIST_URL,
  C_S_API_UPDATE_PROFILE_SCRIP,
  NONTRANSACTIONAL,
} from '@/core/constants/service-paths'
import {
  Conflict,
  EVERYBODY,
  preferences,
  watchlists,
  type Preference,
  type Scrip,
  type Watchlist,
} from '../accounts/documents'
import { Refusal } from '../http/router'
import { fieldsOf, listOf, numberOf, open, secured, success, textOf } from './gateway'
import { configurationRows, messageRows } from './masters'
import { syncId, TENANT } from './tenant'

const here = `${NONTRANSACTIONAL}v1`

export const routes = [
  open('GET', `${here}${APPSYNC_BY_TENANT_URL}`, (call) => {
    const { tenantId, watchlistGlobalAt, appInfoAt, msgInfoAt } = call.query
    if (tenantId !== TENANT) throw new Refusal(404, 'Unknown tenant')
    return success({
      app_info: configurationRows(numberOf(appInfoAt), call.headers),
      msg_info: messageRows(numberOf(msgInfoAt)),
      watchlist: watchlists.since(EVERYBODY, numberOf(watchlistGlobalAt)),
    })
  }),

  secured('GET', `${here}${APPSYNC_BY_USER_URL}`, ({ query }, client) =>
    success({
      user_preference: preferences.since(syncId(client), numberOf(query.userPrefAt)).slice(0, 1),
      watchlist: watchlists.since(syncId(client), numberOf(query.watchlistAt)),
    }),
  ),

  secured('POST', `${here}${APPSYNC_USERPREFERENCE_URL}`, ({ body }, client) => {
    const owner = syncId(client)
    // A client has one preference document. Asking from time 0 finds it whatever its age, and a
    // second creation is refused, so later edits have to come as a PUT.
    const [known] = preferences.since(owner, 0)
    if (known) throw new Refusal(409, 'Conditions failed.')
    // Owner and tenant come from the session and not from the body, and they follow the spread so
    // that they would win over fields of the same name.
    return success(preferences.create({ ...preferenceOf(body), sUserId: owner, sTenantId: TENANT }))
  }),
  secured('PUT', `${here}${APPSYNC_USERPREFERENCE_URL}`, ({ body }, client) =>
    changed(() => preferences.change(...whichOf(fieldsOf(body)), syncId(client), preferenceOf(body))),
  ),

  secured('POST', `${here}${APPSYNC_WATCHLIST_URL}`, ({ body }, client) => {
    // The reference is added only when one was sent, so other lists don't carry an empty field.
    const { refWatchlistId } = fieldsOf(body)
    return success(
      watchlists.create({
        ...watchlistOf(body),
        sUserId: syncId(client),
        sTenantId: TENANT,
        ...(refWatchlistId ? { refWatchlistId: textOf(refWatchlistId) } : {}),
      }),
    )
  }),
  secured('PUT', `${here}${APPSYNC_WATCHLIST_URL}`, ({ body }, client) =>
    changed(() => watchlists.change(...whichOf(fieldsOf(body)), syncId(client), watchlistOf(body))),
  ),
  secured('DELETE', `${here}${APPSYNC_WATCHLIST_URL}`, ({ query }, client) =>
    changed(() => watchlists.change(...whichOf(query), syncId(client), { _deleted: true })),
  ),

  /** Lists are shared by their id, so anybody who knows it may read one. */
  secured('GET', `${here}/watchListByUser/:id`, ({ params }) =>
    success(watchlists.get(params.id ?? '') ?? null),
  ),

  secured('POST', `${NONTRANSACTIONAL}${C_S_API_UPDATE_PROFILE_SCRIP}`, (call, client) => {
    const wanted = textOf(fieldsOf(call.body).nWatchListId)
    // Only lists whose flag has to flip are written, so the rest keep their version and aren't
    // synced again. If A is the default and B is wanted, A and B change and C is left alone. Each
    // change passes the version just read.
    for (const list of watchlists.since(syncId(client), 0))
      if (list.bIsDefault !== (list.id === wanted))
        watchlists.change(list.id, list._version, list.sUserId, { bIsDefault: list.id === wanted })
    return success()
  }),
]

/**
 * Takes a function and not a value, so that the body is read and the change is made inside the
 * try. Only a Conflict is turned into a 409; a Refusal from reading the body passes through as it
 * is.
 */
function changed<T>(change: () => T) {
  try {
    return success(change())
  } catch (error) {
    if (error instanceof Conflict) throw new Refusal(409, 'Conditions failed.')
    throw error
  }
}

/**
 * A tuple in the order of the first two arguments of change, so that callers can spread it.
 */
const whichOf = (of: Record<string, unknown>): [id: string, version: number] => [
  textOf(of.id),
  numberOf(of._version),
]

const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null)

/**
 * Every field is always present in the result: one that the body leaves out, or that isn't text,
 * goes on as null. A PUT should therefore carry all the preferences, not just the one that
 * changed.
 */
function preferenceOf(
  body: unknown,
): Omit<Preference, 'id' | '_version' | '_deleted' | '_lastChangedAt' | 'sUserId' | 'sTenantId'> {
  const { sExchange, sInAppNotification, sNotification, sOrder, sProfilePicPath, sTheme } = fieldsOf(body)
  return {
    sExchange: textOrNull(sExchange),
    sInAppNotification: textOrNull(sInAppNotification),
    sNotification: textOrNull(sNotification),
    sOrder: textOrNull(sOrder),
    sProfilePicPath: textOrNull(sProfilePicPath),
    sTheme: textOrNull(sTheme),
  }
}

/**
 * Gives the whole list, scrips included, so an update has to send every scrip that is to remain.
 * Nothing is stored if the name or a scrip is refused.
 */
function watchlistOf(
  body: unknown,
): Pick<Watchlist, 'sWatchListName' | 'bIsPrivate' | 'bIsDefault' | 'sSettings' | 'scrips'> {
  const { sWatchListName, bIsPrivate, bIsDefault, sSettings, scrips } = fieldsOf(body)
  const name = textOf(sWatchListName)
  if (!name) throw new Refusal(400, 'A watchlist needs a name')
  return {
    sWatchListName: name,
    bIsPrivate: Boolean(bIsPrivate),
    bIsDefault: Boolean(bIsDefault),
    sSettings: textOrNull(sSettings),
    scrips: listOf(scrips).map(scripOf),
  }
}

/**
 * One scrip without a token refuses the entire watchlist, since the error ends the mapping in
 * watchlistOf.
 */
function scripOf(value: unknown): Scrip {
  const { nMarketSegmentId, nToken, nSequenceNo, sSettings } = fieldsOf(value)
  if (!textOf(nToken)) throw new Refusal(400, 'A scrip needs a token')
  return {
    nMarketSegmentId: numberOf(nMarketSegmentId),
    nToken: numberOf(nToken),
    nSequenceNo: numberOf(nSequenceNo),
    sSettings: textOrNull(sSettings),
  }
}
