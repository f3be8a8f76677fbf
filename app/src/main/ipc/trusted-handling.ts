/*
 * Wraps the registration of a channel so that its handler sees only requests from the app's own
 * page, with arguments already parsed. Because the wrapper is async, a refusal reaches the caller
 * as a rejected promise.
 */
import type { MessageEvent, Messages } from '@kavrix/desktop-shell'
import { z } from 'zod'

import { APP_ORIGIN } from '../../shared/app-origin.ts'
import type { IpcChannel } from '../../shared/ipc-channels.ts'

/**
 * An empty tuple refuses surplus arguments too.
 */
export const NO_ARGUMENTS = z.tuple([])

class UntrustedSenderError extends Error {
  override readonly name = 'UntrustedSenderError'
  readonly channel: string

  constructor(channel: string) {
    super(`Refused ${channel}: the sender is not the Kavrix app`)
    this.channel = channel
  }
}

/**
 * The slash keeps out hosts that merely begin like the app's, and a missing frame counts as
 * untrusted.
 */
const isTrustedSender = ({ senderFrame }: MessageEvent): boolean =>
  senderFrame?.url.startsWith(`${APP_ORIGIN}/`) ?? false

/** Answers a channel for the application's own page only, with its arguments checked. */
export type HandleTrusted = <Arguments extends z.ZodTuple>(
  channel: IpcChannel,
  argumentsSchema: Arguments,
  handler: (args: z.output<Arguments>, event: MessageEvent) => unknown,
) => void

export const createTrustedHandling =
  (messages: Messages): HandleTrusted =>
  (channel, argumentsSchema, handler) =>
    messages.handle(channel, async (event, args) => {
      if (!isTrustedSender(event)) throw new UntrustedSenderError(channel)
      return handler(argumentsSchema.parse(args), event)
    })
