/*
 * Answers requests for the application's version synchronously, reading it at each request.
 */
import { IPC_CHANNELS } from '../../shared/ipc-channels.ts'
import type { IpcContext } from './ipc-context.ts'

export const registerAppIpc = ({ application, messages }: IpcContext): void =>
  messages.answerSynchronously(IPC_CHANNELS.appVersion, () => application.version)
