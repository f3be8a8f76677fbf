import { randomBytes } from 'node:crypto'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Readable } from 'node:stream'

import { createChildProcesses } from '@kavrix/processes'

import { writeCookie } from './authority.ts'

export type Display = AsyncDisposable & {
  /** The variables by which programs find the display and are let in. */
  environment: { DISPLAY: string; XAUTHORITY?: string }
  isVirtual: boolean
}

const firstLineOf = async (stream: Readable): Promise<string> => {
  let text = ''
  for await (const piece of stream) {
    text += piece
    if (text.includes('\n')) break
  }
  return text.trim()
}

/** Only this person's programs see it. */
export const startVirtualDisplay = async (): Promise<Display> => {
  const folder = await mkdtemp(join(tmpdir(), 'virtual-display-'))
  const authority = join(folder, 'authority')
  await writeCookie(authority, randomBytes(16))
  // The server picks a free number itself and writes it to descriptor 3 once it answers. It would begin
  // anew, without those who are just coming, whenever its last program leaves.
  const server = createChildProcesses().spawn(
    'Xvfb',
    [...'-displayfd 3 -screen 0 1680x1050x24 -noreset -nolisten tcp -auth'.split(' '), authority],
    { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] },
  )
  const ended = new Promise<void>((resolve) => server.once('exit', () => resolve()))
  const failed = new Promise<never>((_, reject) => {
    server.once('error', (cause) => reject(new Error('Xvfb could not be started', { cause })))
  })
  const number = await Promise.race([firstLineOf(server.stdio[3] as Readable), failed])
  if (!number) throw new Error('Xvfb ended before it opened a display')
  return {
    environment: { DISPLAY: `:${number}`, XAUTHORITY: authority },
    isVirtual: true,
    async [Symbol.asyncDispose]() {
      server.kill()
      await ended
      await rm(folder, { recursive: true, force: true })
    },
  }
}

/** The display of this session or, where there is none, a virtual one that ends with this process. */
export const ensureDisplay = async (): Promise<Display> => {
  const { DISPLAY: display = '', WAYLAND_DISPLAY: waylandDisplay } = process.env
  if (!display && !waylandDisplay) return startVirtualDisplay()
  return { environment: { DISPLAY: display }, isVirtual: false, async [Symbol.asyncDispose]() {} }
}
