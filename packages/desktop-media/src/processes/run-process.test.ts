/*
 * Tests how programs are started, read and ended, using small shell scripts in place of ffmpeg.
 * Two tests write a little application to disk and run it as a process of its own, since they end
 * it or use up its file handles. Whether a process still lives is read from /proc.
 */
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { expect, test, vi } from 'vitest'

import { temporaryFolder } from '../testing/temporary-folder.ts'
import { createLineReader } from './line-reader.ts'
import { ProcessAbortedError, ProcessStartError } from './process-errors.ts'
import { runFfmpeg } from './run-ffmpeg.ts'
import { runProcess } from './run-process.ts'
import { stderrTail } from './stderr-tail.ts'

const shell = (script: string) => ({ command: '/bin/sh', args: ['-c', script] })

/** A process that has ended may stay listed until somebody asks for its exit status. */
const isRunning = (pid: number): boolean => {
  const status = `/proc/${pid}/stat`
  // The state letter follows the command name in brackets, and Z marks a process that has ended
  // but is still listed.
  return existsSync(status) && !readFileSync(status, 'utf8').includes(') Z ')
}

test('lines are the same however the bytes arrive', () => {
  const bytes = Buffer.from('a\r\nb\rc\n\n€ and é\r\r\nlast')
  // Sizes from a single byte up to the whole text cut at every place, also inside the three bytes
  // of € and between CR and LF. After é, a lone CR and a CR LF make two line ends, hence the empty
  // line.
  for (let size = 1; size <= bytes.length; size += 1) {
    const lines: string[] = []
    const reader = createLineReader((line) => lines.push(line))
    for (let start = 0; start < bytes.length; start += size) {
      reader.add(bytes.subarray(start, start + size))
    }
    reader.end()
    expect(lines).toEqual(['a', 'b', 'c', '', '€ and é', '', 'last'])
  }
})

test('gives the exit status and both outputs', async () => {
  const onStdoutLine = vi.fn<(line: string) => void>()
  const result = await runProcess({
    ...shell("printf 'a\\r\\nb\\rc'; echo trouble >&2; exit 3"),
    onStdoutLine,
  })
  // The outputs are joined from their lines, so each line end becomes LF and the one after the
  // last line is gone.
  expect(result).toEqual({ exitCode: 3, stdout: 'a\nb\nc', stderr: 'trouble' })
  expect(onStdoutLine.mock.calls.flat()).toEqual(['a', 'b', 'c'])
  expect(await runProcess(shell('kill -9 $$'))).toMatchObject({ exitCode: null })
})

test('work on files steps back, also several at once and beside programs of other sessions', async () => {
  const session = '/proc/self/autogroup'
  // The pause leaves time for the priority to be lowered before nice prints it. The closing true
  // keeps the exit status at 0 where the session file is missing; otherwise runFfmpeg would throw.
  const script = `sleep 1; nice; cat ${session} 2>/dev/null; true`
  const run = () => runFfmpeg({ ffmpeg: '/bin/sh', args: ['-c', script] })
  for (const { stdout } of await Promise.all([run(), run()])) {
    expect(stdout).toMatch(existsSync(session) ? /^10\n.+ nice 10$/ : /^10$/)
  }
})

test('a program that cannot be started is named', async () => {
  const run = runProcess({ command: '/nowhere/ffmpeg', args: [] })
  await expect(run).rejects.toThrow(ProcessStartError)
  await expect(run).rejects.toThrow(/^Could not start \/nowhere\/ffmpeg: .*ENOENT/)
})

test('an abort ends the program with the helpers it started', async () => {
  const control = new AbortController()
  const pids: number[] = []
  // Prints the helper's process number and then the shell's own. The abort waits for both, so the
  // helper surely runs by then.
  const run = runProcess({
    ...shell('sleep 600 & echo $!; echo $$; wait'),
    signal: control.signal,
    onStdoutLine(line) {
      pids.push(Number(line))
      if (pids.length === 2) control.abort()
    },
  })
  await expect(run).rejects.toThrow(ProcessAbortedError)
  // No polling is needed: the run rejects only once the program has closed.
  expect(pids.filter(isRunning)).toEqual([])

  const onStdoutLine = vi.fn<(line: string) => void>()
  // The signal is already aborted, so nothing may be started.
  const late = runProcess({ ...shell('echo started'), signal: control.signal, onStdoutLine })
  await expect(late).rejects.toThrow('/bin/sh was aborted')
  expect(onStdoutLine).not.toHaveBeenCalled()
})

// The script writes its process number before it prints ready, and that line makes the application
// end itself. The file is therefore there to be read afterwards.
test.each(['SIGTERM', 'SIGKILL'])('no program outlives an application ended by %s', async (by) => {
  const folder = await temporaryFolder()
  const pidFile = join(folder, 'pid')
  const application = join(folder, 'application.ts')
  await writeFile(
    application,
    `import { runProcess } from ${JSON.stringify(join(import.meta.dirname, 'run-process.ts'))}
    // Deaf to polite requests, as a busy tool can be.
    const script = 'trap "" TERM; echo $$ > ${pidFile}; echo ready; while :; do sleep 1; done'
    const onStdoutLine = () => process.kill(process.pid, '${by}')
    await runProcess({ command: '/bin/sh', args: ['-c', script], onStdoutLine })`,
  )
  expect(spawnSync(process.execPath, [application], { encoding: 'utf8' }).stderr).toBe('')
  const pid = Number(await readFile(pidFile, 'utf8'))
  // The program may end a moment after the application, so this asks repeatedly.
  await expect.poll(() => isRunning(pid)).toBe(false)
})

test('an application without free file handles survives, and runs programs again later', async () => {
  const application = join(await temporaryFolder(), 'application.ts')
  await writeFile(
    application,
    `import { closeSync, openSync } from 'node:fs'
    import { runProcess } from ${JSON.stringify(join(import.meta.dirname, 'run-process.ts'))}
    const handles = []
    try {
      for (;;) handles.push(openSync('/dev/null'))
    } catch {}
    const echo = { command: '/bin/echo', args: ['again'] }
    const { name } = await runProcess(echo).catch((error) => error)
    handles.forEach((handle) => closeSync(handle))
    console.log(name, (await runProcess(echo)).stdout)`,
  )
  // A low limit is reached quickly. The shell sets it and then becomes Node, which arrives as $0
  // with the application as $1.
  const script = 'ulimit -n 200; exec "$0" "$1"'
  const { stdout } = spawnSync('/bin/sh', ['-c', script, process.execPath, application])
  // The name comes from the run without free handles, the word from the run after they were
  // closed.
  expect(String(stdout)).toBe('ProcessStartError again\n')
})

test('the tail of an error output is its last 2000 characters', () => {
  // Blanks are trimmed before the cut; otherwise the closing blank and line end would take two of
  // the 2000 places.
  expect(stderrTail(`\n  ${'x'.repeat(3000)}${'y'.repeat(1999)}z \n`)).toBe(`${'y'.repeat(1999)}z`)
  expect(stderrTail(' \n ')).toBe('')
})
