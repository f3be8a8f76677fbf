/*
 * Connects the updates to the windows in both directions: each change goes out to the windows that
 * exist at that moment, and requests from a page, which carry no arguments, are passed on to the
 * same `updates` object.
 */
import { IPC_CHANNELS } from '../../shared/ipc-channels.ts'
import type { AppUpdates } from '../updates/index.ts'
import type { IpcContext } from './ipc-context.ts'
import { NO_ARGUMENTS } from './trusted-handling.ts'

export const registerUpdatesIpc = (
  { handleTrusted, windows }: IpcContext,
  updates: AppUpdates,
): void => {
  updates.subscribe((update) => {
    for (const { contents } of windows()) {
      // A destroyed window is skipped and the loop goes on to the others.
      if (!contents.isDestroyed()) contents.send(IPC_CHANNELS.updatesChange, update)
    }
  })
  handleTrusted(IPC_CHANNELS.updatesCurrent, NO_ARGUMENTS, () => updates.current())
  handleTrusted(IPC_CHANNELS.updatesContinueWithoutWaiting, NO_ARGUMENTS, () =>
    updates.continueWithoutWaiting(),
  )
  handleTrusted(IPC_CHANNELS.updatesRetry, NO_ARGUMENTS, () => updates.retry())
  handleTrusted(IPC_CHANNELS.updatesRestartToInstall, NO_ARGUMENTS, () =>
    updates.restartToInstall(),
  )
}
