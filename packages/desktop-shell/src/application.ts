import { createListeners } from './listeners.ts'
import { windowClassOf } from './page/index.ts'
import type { Application, QuitNotification } from './platform.ts'
import { switchValue } from './switches.ts'
import {
  createFolders,
  createSingleInstance,
  localeOf,
  registerSchemeHandler,
} from './system/index.ts'
import type { OpenWindow } from './window/index.ts'

export type ApplicationOptions = {
  productName: string
  version: string
  isPackaged: boolean
  folder: string
  arguments: readonly string[]
  icon: string
  page: { host: string }
}

export type ApplicationLife = {
  application: Application
  reportAllWindowsClosed(): void
}

export const createApplication = (
  options: ApplicationOptions,
  windows: () => readonly OpenWindow[],
): ApplicationLife => {
  const pathOf = createFolders(options.productName, options.arguments)
  // With it, a link reaches the instance that keeps its data in the same folder.
  const ownDataSwitch =
    switchValue(options.arguments, 'user-data-dir') === undefined
      ? []
      : [`--user-data-dir=${pathOf('user-data')}`]
  const openUrl = createListeners<[string]>()
  const secondInstance = createListeners<[readonly string[]]>()
  const allWindowsClosed = createListeners<[]>()
  const activate = createListeners<[]>()
  const aboutToQuit = createListeners<[QuitNotification]>()
  const quitRefused = createListeners<[]>()
  let isQuitting = false
  let isHeld = false
  let isLeaving = false
  const instance = createSingleInstance(
    pathOf('user-data'),
    secondInstance.call,
    // A window whose page has gone takes a moment to close, and would take the arguments with it.
    () => isLeaving || windows().some(({ contents }) => contents.isDestroyed()),
  )

  const quit = async (): Promise<void> => {
    if (isQuitting) return
    isQuitting = true
    for (const window of windows()) {
      if (await window.requestClose()) continue
      isQuitting = false
      return void quitRefused.call()
    }
    isLeaving = true
    isHeld = false
    aboutToQuit.call({
      hold() {
        isHeld = true
      },
    })
    isQuitting = false
    if (!isHeld) process.exit(0)
  }

  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, () => {
      // Whoever holds the quit is still putting work away, and asks again.
      if (!isHeld) void quit()
    })
  }

  const application: Application = {
    version: options.version,
    isPackaged: options.isPackaged,
    folder: options.folder,
    arguments: options.arguments,
    locale: localeOf(process.env),
    pathOf,
    whenReady: async () => {},
    requestSingleInstanceLock: () => instance.acquire(options.arguments),
    // The program is the runtime, whether packaged or not, so it always needs its script.
    registerAsHandlerOf: (scheme, entryScript = process.argv[1] ?? '') =>
      registerSchemeHandler({
        scheme,
        productName: options.productName,
        command: [process.execPath, entryScript, ...ownDataSwitch],
        icon: options.icon,
        windowClass: windowClassOf(options.page.host),
      }),
    quit: () => void quit(),
    exit: (code) => process.exit(code),
    onOpenUrl: openUrl.add,
    onSecondInstance: secondInstance.add,
    onAllWindowsClosed: allWindowsClosed.add,
    onActivate: activate.add,
    onAboutToQuit: aboutToQuit.add,
    onQuitRefused: quitRefused.add,
  }
  return { application, reportAllWindowsClosed: () => void allWindowsClosed.call() }
}
