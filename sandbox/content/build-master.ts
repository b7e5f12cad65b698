// Run as a process of its own: writes the day's instruments into a zipped database.
// Arguments: the file to write, and the moment for which it is wanted.
import { renameSync, writeFileSync } from 'node:fs'
import { zipSync } from 'fflate'
import initSqlJs from 'sql.js'
import { clock } from '../clock'
import { instruments } from '../market/instruments'
import { masterTable, masterValues } from './tables'

async function build(file: string, moment: number): Promise<void> {
  clock.set(moment, true)
  const { Database } = await initSqlJs()
  const database = new Database()
  database.run(masterTable.create)
  database.run('BEGIN')
  const insert = database.prepare(masterTable.insert)
  instruments.all.forEach((instrument, at) => insert.run(masterValues(instrument, at)))
  insert.free()
  database.run('COMMIT')
  // Nobody may find half a file under the final name.
  const part = `${file}.${process.pid}`
  writeFileSync(part, zipSync({ 'SM.db': database.export() }, { level: 6 }))
  renameSync(part, file)
}

// Nobody waits any more when the broker has ended.
process.on('disconnect', () => process.exit(1))

const [, , file = '', moment] = process.argv
await build(file, Number(moment))
// The line to the broker would keep this process waiting.
process.exit()
