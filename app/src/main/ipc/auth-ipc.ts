/*
 * Connects the page's sign-in channels to the system browser and to a GoogleSignIn service.
 * Availability is answered synchronously from a property, while the other channels go through
 * handleTrusted and answer with a promise. Both cancel channels end in the same cancel call, so
 * the service can't tell from it which request the page meant.
 */
import { z } from 'zod'

import { IPC_CHANNELS } from '../../shared/ipc-channels.ts'
import { type DesktopConfig, signInUrlOf } from '../desktop-config.ts'
import type { GoogleSignIn } from '../google-sign-in/index.ts'
import type { IpcContext } from './ipc-context.ts'
import { NO_ARGUMENTS } from './trusted-handling.ts'

/**
 * At least one scope is needed, and each must parse as a URL, so a bare word such as "email" is
 * refused.
 */
const googleAuthorizationRequestSchema = z.object({
  scopes: z.array(z.url()).min(1),
  offline: z.boolean(),
  prompt: z.literal('consent').optional(),
})

export const registerAuthIpc = (
  { handleTrusted, messages, shell }: IpcContext,
  config: DesktopConfig,
  googleSignIn: GoogleSignIn,
  claimDeepLinks: () => Promise<void>,
): void => {
  messages.answerSynchronously(
    IPC_CHANNELS.authGoogleSignInAvailable,
    () => googleSignIn.isAvailable,
  )
  handleTrusted(IPC_CHANNELS.authOpenSignIn, NO_ARGUMENTS, async () => {
    // An instance with data of its own may have started since, and would get the link.
    await claimDeepLinks()
    // Runs only once the claim has resolved; if the claim rejects, no browser opens and the page's
    // request fails.
    await shell.openExternal(signInUrlOf(config))
  })
  handleTrusted(IPC_CHANNELS.authGoogleSignIn, NO_ARGUMENTS, () => googleSignIn.signIn())
  handleTrusted(IPC_CHANNELS.authGoogleSignInCancel, NO_ARGUMENTS, () => googleSignIn.cancel())
  handleTrusted(
    IPC_CHANNELS.authGoogleAuthorize,
    z.tuple([googleAuthorizationRequestSchema]),
    ([request]) => googleSignIn.authorize(request),
  )
  handleTrusted(IPC_CHANNELS.authGoogleAuthorizationCancel, NO_ARGUMENTS, () =>
    googleSignIn.cancel(),
  )
}
