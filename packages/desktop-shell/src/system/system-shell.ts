import { spawn } from 'node:child_process'
import { dirname } from 'node:path'
import { pathToFileURL } from 'node:url'

import { findChromium } from '../chromium/index.ts'
import type { SystemShell } from '../platform.ts'

/** An opener that still runs by then has become the browser itself. */
const OPENER_MILLISECONDS = 3000

/** The program outlives this one: what a person has opened stays open. */
const runDetached = (program: string, args: readonly string[]): Promise<void> =>
  new Promise((resolve, reject) => {
    const opener = spawn(program, args, { detached: true, stdio: 'ignore' })
    const timer = setTimeout(resolve, OPENER_MILLISECONDS)
    timer.unref()
    opener.once('error', reject)
    opener.once('exit', (status) => {
      clearTimeout(timer)
      if (status === 0) resolve()
      else reject(new Error(`${program} ended with status ${status}`))
    })
    opener.unref()
  })

const isSuperuser = (): boolean => process.getuid?.() === 0

export const createSystemShell = (): SystemShell => ({
  async openExternal(url) {
    try {
      await runDetached('xdg-open', [url])
    } catch (error) {
      if (!isSuperuser()) throw error
      // The usual entry of the browser, without this switch, refuses to run for the superuser.
      await runDetached(findChromium(), ['--no-sandbox', url])
    }
  },
  async showInFolder(path) {
    const file = pathToFileURL(path).href
    try {
      // File managers that know this call also select the file.
      await runDetached('dbus-send', [
        '--session',
        '--print-reply',
        '--dest=org.freedesktop.FileManager1',
        '/org/freedesktop/FileManager1',
        'org.freedesktop.FileManager1.ShowItems',
        `array:string:${file.replaceAll(',', '%2C')}`,
        'string:',
      ])
    } catch {
      await runDetached('xdg-open', [dirname(path)])
    }
  },
})
