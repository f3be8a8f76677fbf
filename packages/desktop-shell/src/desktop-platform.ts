import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'

import { createChildProcesses } from '@kavrix/processes'

import { createApplication } from './application.ts'
import {
  findChromium,
  grantCaptureDevices,
  noteMark,
  startChromium,
  whenEarlierBrowserEnds,
  writeOriginRules,
  writeProfilePreferences,
} from './chromium/index.ts'
import { answerPageChoosers, createDialogs } from './dialogs/index.ts'
import { holdNextWindow } from './display/index.ts'
import { readMachineIdentity } from './machine-identity.ts'
import { createMessages } from './messages.ts'
import {
  createIncomingBytes,
  createPageAddresses,
  loadWebClient,
  type LocalServer,
  START_PATH,
  startLocalServer,
} from './page/index.ts'
import type { DesktopPlatform, SchemeHandler, WindowOptions } from './platform.ts'
import { switchValue } from './switches.ts'
import { createSystemShell, localeOf } from './system/index.ts'
import { openDesktopWindow, type OpenWindow } from './window/index.ts'

export type DesktopPlatformOptions = {
  productName: string
  version: string
  isPackaged: boolean
  /** The folder that holds the application's manifest. */
  folder: string
  /**
   * This process's own arguments. `--user-data-dir=DIR` moves everything that is kept, and
   * `--remote-debugging-port=N` lets other programs debug the page.
   */
  arguments: readonly string[]
  /** The path of a picture that stands for the application in the desktop's own lists. */
  icon: string
  /** The scheme and host that the application's page is served on. */
  page: { scheme: string; host: string }
  /** Origins of services that must see the page under the application's own origin. */
  servicesOfPage?: readonly string[]
  /** Other places for hosts that the page asks: "service.localhost:443" to "127.0.0.1:4443". */
  hostMappings?: Readonly<Record<string, string>>
  /** SHA-256 digests, in base64, of public keys whose certificates the page trusts. */
  trustedCertificateKeys?: readonly string[]
}

/** The browser notices at once when its application is gone, and then saves what its page has stored. */
const BROWSER_PATIENCE_SECONDS = 10

const startDocumentOf = ({ title, backgroundColor }: WindowOptions): string =>
  `<!doctype html><title>${title}</title><style>html{background:${backgroundColor}}</style>`

export const createDesktopPlatform = (options: DesktopPlatformOptions): DesktopPlatform => {
  const children = createChildProcesses()
  const browserProcesses = createChildProcesses({ patienceSeconds: BROWSER_PATIENCE_SECONDS })
  const messages = createMessages()
  const incomingBytes = createIncomingBytes()
  const schemeHandlers = new Map<string, SchemeHandler>()
  let separateSchemes: string[] = []
  let windows: OpenWindow[] = []
  let startDocument = ''
  let lastWindowId = 0

  const { application, reportAllWindowsClosed } = createApplication(options, () => windows)

  const startServer = async () => {
    const addresses = createPageAddresses({ page: options.page, separateSchemes })
    const server = await startLocalServer({
      addresses,
      handlerOf: (scheme) => schemeHandlers.get(scheme),
      startDocument: () => startDocument,
      receiveBytes: incomingBytes.receive,
    })
    return { addresses, server }
  }
  let serverStart: ReturnType<typeof startServer> | undefined

  const hostMappingsOf = (patterns: readonly string[], server: LocalServer) => ({
    ...Object.fromEntries(patterns.map((host) => [host, `127.0.0.1:${server.port}`])),
    ...options.hostMappings,
  })

  const openWindow = async (windowOptions: WindowOptions): Promise<OpenWindow> => {
    if (windows.length > 0) throw new Error('This platform shows one window at a time')
    const userDataFolder = application.pathOf('user-data')
    const profileFolder = join(userDataFolder, 'browser')
    const extensionFolder = join(userDataFolder, 'browser-extension')
    const program = findChromium()
    const [{ addresses, server }, held, machine] = await Promise.all([
      (serverStart ??= startServer()),
      holdNextWindow(windowOptions),
      readMachineIdentity(),
      mkdir(profileFolder, { recursive: true, mode: 0o700 }),
    ])
    await whenEarlierBrowserEnds(profileFolder, machine)
    await writeProfilePreferences(profileFolder)
    await writeOriginRules(extensionFolder, {
      browserOrigin: addresses.pageOrigin,
      applicationOrigin: addresses.fromBrowser(addresses.pageOrigin),
      services: options.servicesOfPage ?? [],
    })
    startDocument = startDocumentOf(windowOptions)
    const chromium = startChromium(
      {
        program,
        profileFolder,
        extensionFolder,
        windowClass: options.productName,
        startUrl: addresses.pageOrigin + START_PATH,
        locale: localeOf(process.env),
        hiddenPlace: held?.hiddenPlace,
        width: windowOptions.width,
        height: windowOptions.height,
        hostMappings: hostMappingsOf(addresses.hostPatterns, server),
        trustedCertificateKeys: options.trustedCertificateKeys ?? [],
        debuggingPort: switchValue(options.arguments, 'remote-debugging-port'),
      },
      browserProcesses,
    )
    grantCaptureDevices(chromium.connection, addresses.pageOrigin)
    loadWebClient()
    const window = await openDesktopWindow({
      ...windowOptions,
      id: ++lastWindowId,
      chromium,
      held,
      server,
      addresses,
      incomingBytes,
      synchronousAnswers: messages.synchronousAnswers(),
      invoke: messages.invoke,
    })
    await Promise.all([
      noteMark(profileFolder, machine),
      answerPageChoosers(window.session, children, options.productName),
    ])
    windows = [window]
    window.onClosed(() => {
      windows = []
      // Listeners of the closing itself come first.
      queueMicrotask(reportAllWindowsClosed)
    })
    return window
  }

  return {
    application,
    messages,
    schemes: {
      registerPrivileged(schemes) {
        separateSchemes = schemes
          .map(({ scheme }) => scheme)
          .filter((scheme) => scheme !== options.page.scheme)
      },
      handle: (scheme, handler) => void schemeHandlers.set(scheme, handler),
    },
    dialogs: createDialogs({
      children,
      title: options.productName,
      sessionOf: (contents) => windows.find((window) => window.contents === contents)?.session,
    }),
    shell: createSystemShell(),
    openWindow,
    windows: () => windows,
  }
}
