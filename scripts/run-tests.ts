import { styleText } from 'node:util'

import { startVitest } from 'vitest/node'

/** More files than these are no unsteady ones. */
const MOST_TRIED_AGAIN = 8

type Outcome = { failedFiles: string[]; hasOtherErrors: boolean }

async function runTests(files: string[]): Promise<Outcome> {
  const { state } = await startVitest(files, { watch: false })
  const pathsOfErrors = state
    .getUnhandledErrors()
    .map((error) => (error as { VITEST_TEST_PATH?: string }).VITEST_TEST_PATH)
  const failed = [...state.getFailedFilepaths(), ...pathsOfErrors].filter(
    (path) => path !== undefined,
  )
  return { failedFiles: [...new Set(failed)], hasOtherErrors: pathsOfErrors.includes(undefined) }
}

/**
 * Real sound and real windows can miss their moment on a busy machine. So files that fail are run once more, by
 * themselves and in a new browser: in the old one, what the first try left behind would fail the second.
 */
async function runSteadily(): Promise<boolean> {
  const first = await runTests(process.argv.slice(2))
  if (first.hasOtherErrors || first.failedFiles.length > MOST_TRIED_AGAIN) return false
  if (first.failedFiles.length === 0) return process.exitCode !== 1
  console.log(styleText('yellow', 'Some tests failed. Their files are run once more, alone.'))
  process.exitCode = 0
  const second = await runTests(first.failedFiles)
  if (second.hasOtherErrors || second.failedFiles.length > 0) return false
  const unsteady = first.failedFiles.join('\n')
  console.log(
    styleText('yellow', `These only passed the second time, and are to be mended:\n${unsteady}`),
  )
  return process.exitCode !== 1
}

process.exit((await runSteadily()) ? 0 : 1)
