/*
 * Tells whether media are kept in the cloud or in a local library reached through the desktop
 * bridge.
 */
import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'

export type MediaStorage = { kind: 'cloud' } | { kind: 'local'; library: DesktopMediaBridge }
