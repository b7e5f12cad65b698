import { beforeEach, expect, test, vi } from 'vitest'
import { SqliteService } from '@/core/database'
import { HttpService } from '@/core/http'
import { g } from '@/core/state'
import { loadDescriptor } from './scrip-database'

vi.mock('../start/kept-data', () => ({ openDatabase: vi.fn(), copyConfiguration: vi.fn() }))

const ask = vi.spyOn(HttpService, 'getWithOutHeader')
const update = vi.spyOn(SqliteService, 'getDBFromURL').mockResolvedValue(true)
const tables = [{ table: 'scripmaster' }]

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-12-28T00:10:00+05:30'), toFake: ['Date'] })
  g.sqliteMaster = tables as never
  g.dbBuildVersion = 'installed'
})

test('an app that stays open finds the new scrip master, at most once an hour, and when the server is back', async () => {
  ask.mockResolvedValue(tables)
  await loadDescriptor()
  await loadDescriptor()
  expect(update).toHaveBeenCalledTimes(1)

  // The same day: the master was published after the client had looked in.
  vi.setSystemTime(Date.parse('2026-12-28T09:00:00+05:30'))
  ask.mockRejectedValueOnce(new Error('offline'))
  await loadDescriptor()
  expect(update).toHaveBeenCalledTimes(1)
  await loadDescriptor()
  expect(update).toHaveBeenCalledTimes(2)
  expect(ask).toHaveBeenCalledTimes(3)
})
