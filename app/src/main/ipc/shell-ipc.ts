/*
 * Opens pages of the website outside the app; the page supplies only a path, and the rest of the
 * address is built from the config.
 */
import { z } from 'zod'

import { IPC_CHANNELS } from '../../shared/ipc-channels.ts'
import { type DesktopConfig, webPageUrlOf } from '../desktop-config.ts'
import type { IpcContext } from './ipc-context.ts'

const MAX_WEB_PATH_LENGTH = 2048

/** A second "/" or a "\" at the start would name another host. */
const RELATIVE_WEB_PATH = /^\/(?![/\\])[^\s\\]*$/

/**
 * Queries and fragments pass, as in "/help?topic=1#top", but white space doesn't.
 */
const webPathSchema = z
  .string()
  .max(MAX_WEB_PATH_LENGTH)
  .regex(RELATIVE_WEB_PATH, 'Only a path of the Kavrix website can be opened')

export const registerShellIpc = (
  { handleTrusted, shell }: IpcContext,
  config: DesktopConfig,
): void =>
  handleTrusted(IPC_CHANNELS.shellOpenWebPage, z.tuple([webPathSchema]), ([path]) =>
    shell.openExternal(webPageUrlOf(config, path)),
  )
