import type { ChildProcesses } from '@kavrix/processes'

import type { DebuggingSession } from '../chromium/index.ts'
import type { Dialogs, WindowContents } from '../platform.ts'
import { showMessageBox } from './message-box.ts'
import { showOpenDialog } from './open-dialog.ts'
import { showSaveDialog } from './save-dialog.ts'

export { answerPageChoosers } from './page-choosers.ts'

export type DialogsOptions = {
  children: ChildProcesses
  title: string
  sessionOf(contents: WindowContents): DebuggingSession | undefined
}

export const createDialogs = ({ children, title, sessionOf }: DialogsOptions): Dialogs => ({
  async openFiles(owner, options) {
    const session = sessionOf(owner)
    return session ? showOpenDialog(session, options) : []
  },
  saveFile: (_owner, options) => showSaveDialog(children, title, options),
  ask: (_owner, question) => showMessageBox(children, title, question),
})
