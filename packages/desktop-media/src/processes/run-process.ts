import type { ChildProcess } from 'node:child_process'

import { createChildProcesses, stepBack } from '@kavrix/processes'

import { createLineReader } from './line-reader.ts'
import { ProcessAbortedError, ProcessStartError } from './process-errors.ts'

export type RunRequest = {
  command: string
  args: readonly string[]
  signal?: AbortSignal
  /** For long work that nobody should feel while they do something else. */
  isInBackground?: boolean
  onStdoutLine?: (line: string) => void
  onStderrLine?: (line: string) => void
}

export type RunResult = {
  /** Null when a signal ended the process. */
  exitCode: number | null
  stdout: string
  stderr: string
}

const children = createChildProcesses()

/** Tools start helpers of their own, which must end with them. */
const endWithHelpers = ({ pid }: ChildProcess): void => {
  if (pid === undefined) return
  try {
    process.kill(-pid, 'SIGTERM')
  } catch {
    // It has ended by itself.
  }
}

/**
 * Runs a program to its end. Its exit status is for the caller to judge; after an abort the run
 * fails only when the program has really ended, so its files can then be deleted.
 */
export const runProcess = (request: RunRequest): Promise<RunResult> => {
  const { command, args, signal, isInBackground, onStdoutLine, onStderrLine } = request
  return new Promise((resolve, reject) => {
    if (signal?.aborted) {
      reject(new ProcessAbortedError(command))
      return
    }
    // No tool may go on writing files once the application has ended.
    const child = children.spawn(command, args, {
      stdio: ['ignore', 'pipe', 'pipe'],
      windowsHide: true,
    })
    if (isInBackground) stepBack(child)

    const terminate = (): void => endWithHelpers(child)
    signal?.addEventListener('abort', terminate, { once: true })
    const release = (): void => signal?.removeEventListener('abort', terminate)
    child.once('error', (error) => {
      release()
      reject(new ProcessStartError(command, error))
    })

    const stdout: string[] = []
    const stderr: string[] = []
    const stdoutReader = createLineReader((line) => {
      stdout.push(line)
      onStdoutLine?.(line)
    })
    const stderrReader = createLineReader((line) => {
      stderr.push(line)
      onStderrLine?.(line)
    })
    // A machine out of file handles gives a child without pipes.
    child.stdout?.on('data', stdoutReader.add).on('end', stdoutReader.end)
    child.stderr?.on('data', stderrReader.add).on('end', stderrReader.end)

    child.once('close', (exitCode) => {
      release()
      if (signal?.aborted) reject(new ProcessAbortedError(command))
      else resolve({ exitCode, stdout: stdout.join('\n'), stderr: stderr.join('\n') })
    })
  })
}
