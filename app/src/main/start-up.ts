import type { DesktopPlatform, DesktopWindow, QuitNotification } from '@kavrix/desktop-shell'

import { deepLinkIn, handoffCodeOf } from './deep-link.ts'
import type { DesktopConfig } from './desktop-config.ts'
import { createHandoffDelivery } from './handoff-delivery.ts'
import { createMainWindow } from './main-window.ts'
import { createExportFiles } from './media-library/index.ts'
import type { OutsideAddresses } from './outside-addresses.ts'
import { registerPrivilegedSchemes } from './privileged-schemes.ts'
import { registerAsDeepLinkHandler } from './protocol-client.ts'
import { type Services, startServices } from './services.ts'
import { createInstalledAppUpdates } from './updates/index.ts'

export type StartOptions = {
  config: DesktopConfig
  addresses: OutsideAddresses
  /** The files that the build made of the main process and of the bridge. */
  entryScript: string
  bridgeScript: string
}

export const startKavrix = async (
  platform: DesktopPlatform,
  { config, addresses, entryScript, bridgeScript }: StartOptions,
): Promise<void> => {
  const { application } = platform
  const handoffs = createHandoffDelivery()
  const exportFiles = createExportFiles()
  const { updates, startWhereTheAppCanUpdateItself } = createInstalledAppUpdates({
    application,
    isMacBuildSigned: config.isMacBuildSigned,
    hasWorkThatARestartWouldLose: exportFiles.hasOpenFiles,
    addresses,
  })
  registerPrivilegedSchemes(platform.schemes)

  let services: Services | undefined
  let mainWindow: Promise<DesktopWindow> | undefined

  const openMainWindow = async (): Promise<DesktopWindow> => {
    const window = await createMainWindow(platform, bridgeScript)
    window.onClosed(() => {
      mainWindow = undefined
    })
    handoffs.attach(window.contents)
    return window
  }

  const showMainWindow = async (): Promise<void> => {
    mainWindow ??= openMainWindow()
    const window = await mainWindow
    if (window.isMinimized()) window.restore()
    window.focus()
  }

  const bringToFront = (): void => {
    showMainWindow().catch((error: unknown) => {
      mainWindow = undefined
      console.error('Could not show the Kavrix window', error)
    })
  }

  const receiveDeepLink = (link: string | undefined): void => {
    const code = link && handoffCodeOf(link)
    if (!code) return
    handoffs.deliver(code)
    // While the application starts, its window comes with the rest.
    if (services) bringToFront()
  }

  const stopWorkBeforeQuitting = (quit: QuitNotification): void => {
    services?.cancelAll()
    if (!exportFiles.hasOpenFiles()) return
    quit.hold()
    exportFiles
      .abortAll()
      .catch((error: unknown) => {
        console.error('Could not remove unfinished exports', error)
      })
      .finally(() => application.quit())
  }

  if (!(await application.requestSingleInstanceLock())) {
    application.quit()
    return
  }

  // A second start before the services run has nothing to bring forward yet.
  const { promise: started, resolve: reportStarted } = Promise.withResolvers<void>()
  void registerAsDeepLinkHandler(application, entryScript)
  application.onOpenUrl(receiveDeepLink)
  application.onSecondInstance(async (argv) => {
    await started
    bringToFront()
    receiveDeepLink(deepLinkIn(argv))
  })
  application.onAllWindowsClosed(() => {
    if (process.platform !== 'darwin') application.quit()
  })
  application.onActivate(async () => {
    await started
    bringToFront()
  })
  application.onAboutToQuit(stopWorkBeforeQuitting)
  receiveDeepLink(deepLinkIn(application.arguments))

  try {
    await application.whenReady()
    services = startServices(platform, {
      config,
      addresses,
      exportFiles,
      updates,
      focusApp: bringToFront,
    })
    startWhereTheAppCanUpdateItself()
    reportStarted()
    await showMainWindow()
  } catch (error) {
    console.error('Kavrix could not start', error)
    application.exit(1)
  }
}
