/*
 * Serves the content that phones load without signing in: settings and text pages, instrument
 * lists, pictures, banners and the help video. A request with tenant, version and file name goes
 * to a table of fixed names first and then to the instrument files of one market; what neither
 * knows ends as a 404. Replies that contain addresses are rewritten from the headers of the call,
 * so the same content works under whatever host the phone used. The zipped master and its version
 * come from scripMaster.
 */
import { zipSync } from 'fflate'
import { clsConstants as c } from '@/core/constants'
import { withAddresses } from '../gateway/masters'
import { Refusal, type Call, type Reply, type Route } from '../http/router'
import { instruments } from '../market/instruments'
import { segmentByApi } from '../market/segments'
import { apiCalls } from './api-calls'
import { cacheRoutes } from './cache-routes'
import { help } from './help'
import { helpVideo } from './help-video'
import {
  aboutUs,
  brokerInfo,
  exchangeTimes,
  issueTerms,
  passwordPolicy,
  sipTerms,
  terms,
} from './login-pages'
import { marketSections } from './market-sections'
import { menu } from './menu'
import { pictures } from './pictures'
import { scripMaster } from './scrip-master'
import { descriptor, masterValues } from './tables'

const html = (text: string): Reply => ({ text, headers: { 'content-type': 'text/html; charset=utf-8' } })

/**
 * Going through text lets withAddresses replace placeholders at any depth. Parsing gives a new
 * object, so the shared menu and sections stay unchanged for the next call.
 */
const addressed = (value: unknown, headers: Call['headers']) =>
  JSON.parse(withAddresses(JSON.stringify(value), headers)) as unknown

/** Every tenant and version has the same files here. */
const files: Readonly<Record<string, (call: Call) => Reply>> = {
  'cachedRoutes.json': () => ({ json: cacheRoutes }),
  'tabInfo.json': ({ headers }) => ({ json: addressed(marketSections.list, headers) }),
  'dynamicmenu.json': ({ headers }) => ({ json: addressed(menu, headers) }),
  'helpQuestion.json': ({ headers }) => ({ json: help(withAddresses('{http}', headers)) }),
  // These names come from the app's own constants, so the server follows when the app renames a
  // file.
  [c.C_S_BROKER_INFO_FILE]: () => ({ json: brokerInfo }),
  [c.C_S_EXCHANGE_TIME_FILE]: () => ({ json: exchangeTimes }),
  [c.C_S_ABOUTUS_FILE]: () => html(aboutUs),
  [c.C_S_PASSWORD_POLICY_FILE]: () => html(passwordPolicy),
  [c.C_S_IPO_TERMS_CONDITION_FILE]: () => html(issueTerms),
  'TermsCondition.txt': () => ({ text: terms }),
  'eqsiptermsandconditions.txt': () => ({ text: sipTerms }),
}

/** The instruments of one market as bare rows, for phones that load them exchange by exchange. */
function exchangeFile(name: string): Reply | undefined {
  // NSE_EQ.zip gives the exchange NSE_EQ and the kind zip. A name of another form leaves both
  // undefined and ends as no file.
  const [, exchange, kind] = /^([A-Z_]+)\.(json|zip)$/.exec(name) ?? []
  if (!segmentByApi.has(exchange ?? '')) return undefined
  // map hands masterValues the position within this filtered list, whereas the zipped master
  // counts over all instruments.
  const rows = instruments.all.filter(({ ExchangeSegment }) => ExchangeSegment === exchange).map(masterValues)
  if (kind === 'json') return { json: rows }
  return { bytes: zipSync({ [`${exchange}.json`]: Buffer.from(JSON.stringify(rows)) }) }
}

function file(call: Call): Reply {
  const name = call.params.file ?? ''
  // Object.hasOwn keeps inherited names such as toString from being taken for files.
  const reply = Object.hasOwn(files, name) ? files[name]?.(call) : exchangeFile(name)
  if (!reply) throw new Refusal(404, 'No such file')
  return reply
}

async function picture({ params }: Call): Promise<Reply> {
  const found = await pictures.find(params.name ?? '')
  if (!found) throw new Refusal(404, 'No such picture')
  return { bytes: found.bytes, headers: { 'content-type': found.type } }
}

/**
 * Anything that isn't a number, and 0 as well, becomes 1, so the text of the path itself never
 * gets into the picture.
 */
const banner = ({ params }: Call): Reply => ({
  headers: { 'content-type': 'image/svg+xml' },
  text: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 200"><rect width="360" height="200" fill="#3f3d9e"/>
<text x="180" y="108" text-anchor="middle" font-family="sans-serif" font-size="24" fill="#fff">Practice offer ${Number(params.number) || 1}</text></svg>`,
})

/** The content server: plain files, for which nobody has to sign in. */
export const contentRoutes: Route[] = [
  {
    method: 'GET',
    path: '/content/scripbatch.json',
    handle: () => ({ json: descriptor(scripMaster.version) }),
  },
  {
    method: 'GET',
    path: '/content/SM.zip',
    handle: async () => ({ bytes: await scripMaster.zip(), headers: { 'content-type': 'application/zip' } }),
  },
  { method: 'GET', path: '/content/apicalls.json', handle: () => ({ json: apiCalls() }) },
  {
    method: 'GET',
    path: '/content/help.webm',
    handle: () => ({ bytes: helpVideo, headers: { 'content-type': 'video/webm' } }),
  },
  { method: 'GET', path: '/content/pictures/:name', handle: picture },
  { method: 'GET', path: '/content/banners/:number', handle: banner },
  { method: 'GET', path: '/content/:tenant/:version/:file', handle: file },
]
