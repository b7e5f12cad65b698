import { writeFileSync } from 'node:fs'
import { relative } from 'node:path'
import { root } from './setup.mjs'

/** A reporter for vitest: its own JSON report leaves out the errors that belong to no test, yet make the run fail. */
export default class UnhandledErrors {
  onTestRunEnd(files, errors) {
    const lines = errors.map(({ name, message, VITEST_TEST_PATH: file, VITEST_TEST_NAME: test }) => {
      const place = [file && relative(root, file), test && `"${test}"`].filter(Boolean).join(', ')
      return `${name}: ${message}${place && ` (during ${place})`}`
    })
    writeFileSync(process.env.UNHANDLED_ERRORS, JSON.stringify(lines))
  }
}
