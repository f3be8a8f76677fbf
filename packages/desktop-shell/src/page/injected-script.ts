import { randomBytes } from 'node:crypto'
import { readFile } from 'node:fs/promises'

import { BYTES_PATH } from './local-server.ts'
import { type PageScriptSettings, startInPage } from './page-script.ts'

export type PropertyNames = Pick<PageScriptSettings, 'bindingName' | 'receiverName'>

/** Names that a page can't guess. */
export const createPropertyNames = (): PropertyNames => {
  const secret = randomBytes(12).toString('hex')
  return { bindingName: `send${secret}`, receiverName: `receive${secret}` }
}

export type InjectedScriptOptions = PropertyNames & {
  /** The path of the application's own script, which finds the runtime as `desktopShell`. */
  bridgeScript: string
  synchronousAnswers: Record<string, unknown>
}

/** The text that runs in every new document before the page's own scripts. */
export const readInjectedScript = async ({
  bridgeScript,
  ...options
}: InjectedScriptOptions): Promise<string> => {
  const settings: PageScriptSettings = {
    ...options,
    bytesPath: BYTES_PATH,
    platform: process.platform,
  }
  return `((desktopShell) => {
if (!desktopShell) return
${await readFile(bridgeScript, 'utf8')}
})((${startInPage.toString()})(window, ${JSON.stringify(settings)}))`
}
