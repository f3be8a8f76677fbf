import type { Readable } from 'node:stream'

import { createChildProcesses } from '@kavrix/processes'

export type Display = AsyncDisposable & {
  /** What programs expect in the environment variable DISPLAY. */
  display: string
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

export const startVirtualDisplay = async (): Promise<Display> => {
  // The server picks a free number itself and writes it to descriptor 3 once it answers.
  const server = createChildProcesses().spawn(
    'Xvfb',
    ['-displayfd', '3', '-screen', '0', '1680x1050x24', '-nolisten', 'tcp'],
    { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] },
  )
  const ended = new Promise<void>((resolve) => server.once('exit', () => resolve()))
  const failed = new Promise<never>((_, reject) => {
    server.once('error', (cause) => reject(new Error('Xvfb could not be started', { cause })))
  })
  const number = await Promise.race([firstLineOf(server.stdio[3] as Readable), failed])
  if (!number) throw new Error('Xvfb ended before it opened a display')
  return {
    display: `:${number}`,
    isVirtual: true,
    async [Symbol.asyncDispose]() {
      server.kill()
      await ended
    },
  }
}

/** The display of this session or, where there is none, a virtual one that ends with this process. */
export const ensureDisplay = async (): Promise<Display> => {
  const { DISPLAY: display = '', WAYLAND_DISPLAY: waylandDisplay } = process.env
  if (!display && !waylandDisplay) return startVirtualDisplay()
  return { display, isVirtual: false, async [Symbol.asyncDispose]() {} }
}
