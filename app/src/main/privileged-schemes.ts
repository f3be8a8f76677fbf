/*
 * Registers the application's own scheme and the media scheme as privileged; the media scheme
 * alone bypasses the content security policy.
 */
import type { Schemes } from '@kavrix/desktop-shell'

import { APP_SCHEME, MEDIA_SCHEME } from '../shared/app-origin.ts'

export const registerPrivilegedSchemes = (schemes: Schemes): void =>
  schemes.registerPrivileged([
    { scheme: APP_SCHEME, bypassesContentSecurityPolicy: false },
    { scheme: MEDIA_SCHEME, bypassesContentSecurityPolicy: true },
  ])
