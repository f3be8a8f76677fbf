import { execFile, spawn } from 'node:child_process'
import { mkdir, rename, rm } from 'node:fs/promises'
import { promisify } from 'node:util'

const run = promisify(execFile)

/** The old application stays in place until the new one lies complete beside it. */
export const replaceApplication = async (archive: string, folder: string): Promise<void> => {
  const [next, previous] = [`${folder}.next`, `${folder}.previous`]
  await Promise.all([next, previous].map((path) => rm(path, { recursive: true, force: true })))
  await mkdir(next)
  try {
    await run('tar', ['-xzf', archive, '-C', next])
  } catch (error) {
    await rm(next, { recursive: true, force: true })
    throw error
  }
  await rename(folder, previous)
  try {
    await rename(next, folder)
  } catch (error) {
    await rename(previous, folder)
    throw error
  }
  await rm(previous, { recursive: true, force: true })
}

/** Two instances never run at once, so the new process begins when this one is gone. */
export const startAfterThisProcess = (command: readonly string[]): void => {
  const script = 'while kill -0 "$0" 2>/dev/null; do sleep 0.1; done; exec "$@"'
  const options = { detached: true, stdio: 'ignore' } as const
  spawn('/bin/sh', ['-c', script, String(process.pid), ...command], options).unref()
}
