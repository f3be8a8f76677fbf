import { CHROMIUM_NAMES } from '@kavrix/desktop-shell'
import { findProgram } from '@kavrix/processes'
import { type Browser, chromium } from 'playwright-core'

/** How long a test waits for what a busy computer may delay. */
export const PATIENCE = { timeout: 20_000 }

/** As much of the desktop host as the page asks for before its first screen. */
export const BRIDGE_SCRIPT = `window.kavrixDesktop = {
  auth: {
    canSignInWithGoogle: false,
    onHandoff: (listener) => {
      window.sendHandoff = listener
      return () => {}
    },
  },
  updates: { current: async () => ({ stage: 'up-to-date' }), onChange: () => () => {} },
}`

export function launchPageBrowser(args: string[] = []): Promise<Browser> {
  return chromium.launch({
    executablePath: findProgram(...CHROMIUM_NAMES),
    chromiumSandbox: process.getuid?.() !== 0,
    args,
  })
}
