import { execFile, spawn } from 'node:child_process'
import { promisify } from 'node:util'

import { expect, onTestFinished } from 'vitest'

import { type Display, startVirtualDisplay } from '../display/index.ts'

/** A display with a window manager, as people have one: it frames, places and enlarges windows. */
export const startDesktop = async (): Promise<Display & { env: NodeJS.ProcessEnv }> => {
  const display = await startVirtualDisplay()
  const env = { ...process.env, ...display.environment }
  const manager = spawn('openbox', { env, stdio: 'ignore' })
  onTestFinished(() => void manager.kill())
  await expect.poll(() => promisify(execFile)('xdotool', ['get_desktop'], { env })).toBeDefined()
  return { ...display, env }
}
