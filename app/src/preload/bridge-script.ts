/*
 * Builds the desktop bridge on the shell's runtime and exposes it to the page.
 */
import { BRIDGE_GLOBAL } from '@kavrix/desktop-bridge'
import type { BridgeRuntime } from '@kavrix/desktop-shell'

import { createDesktopBridge } from './bridge.ts'

declare const desktopShell: BridgeRuntime

desktopShell.exposeInPage(BRIDGE_GLOBAL, createDesktopBridge(desktopShell))
