/*
 * Brings the desktop application up in one function, from the objects that need no window to the
 * first visible window. Only the instance that gets the lock goes on; it subscribes to the
 * system's notices at once, then waits until the platform is ready, starts the services and shows
 * the window. Notices may come before that, so their handlers wait for started or look at
 * services, which stays undefined until then.
 */
import type { DesktopPlatform, QuitNotification } from '@kavrix/desktop-shell'

import { deepLinkIn, handoffCodeOf } from './deep-link.ts'
import type { DesktopConfig } from './desktop-config.ts'
import { ensureDiskSpace } from './disk-space.ts'
import { createHandoffDelivery } from './handoff-delivery.ts'
import { createMainWindow } from './main-window.ts'
import { createExportFiles } from './media-library/index.ts'
import type { OutsideAddresses } from './outside-addresses.ts'
import { registerPrivilegedSchemes } from './privileged-schemes.ts'
import { registerAsDeepLinkHandler } from './protocol-client.ts'
import { type Services, startServices } from './services.ts'
import { createInstalledAppUpdates } from './updates/index.ts'
import { createWindowKeeper } from './window-keeper.ts'

export type StartOptions = {
  config: DesktopConfig
  addresses: OutsideAddresses
  /** What the system starts, with the link as its argument, for a link of the application's. */
  entryScript: string
  /** The file that the build made of the bridge. */
  bridgeScript: string
}

export const startMainProcess = async (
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
  // A second instance ends here, before it subscribes to anything; the running one gets its
  // arguments through onSecondInstance.
  if (!(await application.requestSingleInstanceLock())) return application.quit()

  let services: Services | undefined
  // A notice that comes before the services run has no window to bring forward yet.
  const { promise: started, resolve: reportStarted } = Promise.withResolvers<void>()

  const removeUnfinishedExports = (): Promise<void> =>
    exportFiles
      .abortAll()
      .catch((error: unknown) => console.error('Could not remove unfinished exports', error))

  const mainWindow = createWindowKeeper(async () => {
    const window = await createMainWindow(platform, bridgeScript)
    handoffs.attach(window.contents)
    // The page before this one can no longer finish what it was writing.
    window.contents.onPageReplaced(() => void removeUnfinishedExports())
    return window
  })

  const receiveDeepLink = (link: string | undefined): void => {
    const code = link && handoffCodeOf(link)
    if (!code) return
    // The code is handed over even before the services run; the window then comes with the start
    // itself.
    handoffs.deliver(code)
    if (services) mainWindow.bringToFront()
  }

  const stopWorkBeforeQuitting = async (quit: QuitNotification): Promise<void> => {
    services?.cancelAll()
    if (!exportFiles.hasOpenFiles()) return
    // The hold comes before the first await, while the notification is still being handled. The
    // second quit passes this way again and goes through once no export is open.
    quit.hold()
    await removeUnfinishedExports()
    application.quit()
  }

  const claimDeepLinks = () => registerAsDeepLinkHandler(application, entryScript)
  void claimDeepLinks()
  application.onOpenUrl(receiveDeepLink)
  application.onSecondInstance(async (argv) => {
    await started
    mainWindow.bringToFront()
    receiveDeepLink(deepLinkIn(argv))
  })
  application.onAllWindowsClosed(() => {
    if (process.platform !== 'darwin') application.quit()
  })
  application.onActivate(async () => {
    await started
    mainWindow.bringToFront()
  })
  application.onAboutToQuit(stopWorkBeforeQuitting)
  // The link that started this very process. The services are still undefined here, so it only
  // delivers the code.
  receiveDeepLink(deepLinkIn(application.arguments))

  try {
    await application.whenReady()
    if (!(await ensureDiskSpace(platform))) return application.quit()
    services = startServices(platform, {
      config,
      addresses,
      exportFiles,
      updates,
      focusApp: mainWindow.bringToFront,
      claimDeepLinks,
    })
    startWhereTheAppCanUpdateItself()
    // Handlers that wait for this go on only after the current step, so show() has already been
    // called when they bring the window forward.
    reportStarted()
    await mainWindow.show()
  } catch (error) {
    console.error('Kavrix could not start', error)
    application.exit(1)
  }
}
