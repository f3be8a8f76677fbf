/**
 * What a main process expects of the platform under it. Nothing here names a product, so another
 * desktop platform can stand behind the same records.
 */

export type Unsubscribe = () => void

export type Application = {
  readonly version: string
  readonly isPackaged: boolean
  /** The folder that holds the application's manifest. */
  readonly folder: string
  /** This process's own arguments. */
  readonly arguments: readonly string[]
  /** The language tag that the operating system reports, such as "pt-BR". */
  readonly locale: string
  whenReady(): Promise<void>
  /** False when another instance runs; that instance then receives this one's arguments. */
  requestSingleInstanceLock(): Promise<boolean>
  /** Throws when the system knows no such folder. */
  pathOf(folder: 'videos' | 'downloads' | 'user-data'): string
  registerAsHandlerOf(scheme: string, entryScript?: string): Promise<boolean>
  /** Asks every window to close first; a window that stays open ends the quit. */
  quit(): void
  /** Ends the process at once, with its children. */
  exit(code: number): void
  onOpenUrl(listener: (url: string) => void): Unsubscribe
  onSecondInstance(listener: (argv: readonly string[]) => void): Unsubscribe
  onAllWindowsClosed(listener: () => void): Unsubscribe
  onActivate(listener: () => void): Unsubscribe
  /** Comes after every window has agreed to close. */
  onAboutToQuit(listener: (quit: QuitNotification) => void): Unsubscribe
  /** A window refused, so the quit that was asked for will not happen. */
  onQuitRefused(listener: () => void): Unsubscribe
}

export type QuitNotification = {
  /** Keeps the application running until `quit` is asked for again. */
  hold(): void
}

export type WindowOptions = {
  width: number
  height: number
  minimumWidth: number
  minimumHeight: number
  backgroundColor: string
  title: string
  /** The path of the built script, one classic script, that runs before the page's own scripts. */
  bridgeScript: string
}

export type DesktopWindow = {
  readonly contents: WindowContents
  load(url: string): Promise<void>
  show(): void
  focus(): void
  restore(): void
  isMinimized(): boolean
  close(): void
  onReadyToShow(listener: () => void): Unsubscribe
  onClosed(listener: () => void): Unsubscribe
  /** A page that has crashed is loaded again, but not twice in a minute: then it is for the listener. */
  onRepeatedCrash(listener: () => void): Unsubscribe
  /** The page refuses to be unloaded. Answering true overrides it; nothing else waits meanwhile. */
  onUnloadRefused(decide: () => Promise<boolean>): Unsubscribe
}

export type WindowContents = {
  readonly id: number
  send(channel: string, payload: unknown): void
  isDestroyed(): boolean
  isLoading(): boolean
  onFinishedLoading(listener: () => void): Unsubscribe
  /** Another document has taken the page's place; a step inside one does not count. */
  onPageReplaced(listener: () => void): Unsubscribe
  /** Decides before a navigation, or a redirect of one, is followed. */
  onNavigation(decide: (target: NavigationTarget) => 'allow' | 'cancel'): Unsubscribe
  /** New windows are always refused; the listener only learns what was asked for. */
  onNewWindowRequest(listener: (url: string) => void): Unsubscribe
}

export type NavigationTarget = { url: string; isRedirect: boolean }

export type PrivilegedScheme = {
  scheme: string
  /** Not every platform can exempt a scheme, so the page's policy has to name it as well. */
  bypassesContentSecurityPolicy: boolean
}

export type SchemeHandler = (request: Request) => Response | Promise<Response>

export type Schemes = {
  /** Must be called before the application is ready. */
  registerPrivileged(schemes: readonly PrivilegedScheme[]): void
  handle(scheme: string, handler: SchemeHandler): void
}

export type MessageEvent = {
  /** Absent when the frame that asked is gone. */
  readonly senderFrame: { readonly url: string } | undefined
  readonly contents: WindowContents
}

export type Messages = {
  handle(
    channel: string,
    handler: (event: MessageEvent, args: readonly unknown[]) => unknown | Promise<unknown>,
  ): void
  /** The answer is read when a page's document starts, and is fixed for that document. */
  answerSynchronously(channel: string, answer: () => unknown): void
}

export type FileFilter = { name: string; extensions: readonly string[] }

export type Dialogs = {
  /** Absolute paths; empty when the person cancels. */
  openFiles(
    owner: WindowContents,
    options: { title?: string; filters: readonly FileFilter[]; allowsSeveral: boolean },
  ): Promise<string[]>
  saveFile(
    owner: WindowContents,
    options: { title?: string; suggestedPath: string; filters: readonly FileFilter[] },
  ): Promise<string | undefined>
  /** The index of the chosen button; dismissing the box gives `cancelIndex`. No window need be open. */
  ask(owner: WindowContents | undefined, question: Question): Promise<number>
}

export type Question = {
  kind: 'warning' | 'question' | 'info'
  message: string
  detail?: string
  buttons: readonly string[]
  defaultIndex: number
  cancelIndex: number
}

export type SystemShell = {
  /** Rejects when the system could not start an opener. */
  openExternal(url: string): Promise<void>
  showInFolder(path: string): Promise<void>
}

export type DesktopPlatform = {
  application: Application
  schemes: Schemes
  messages: Messages
  dialogs: Dialogs
  shell: SystemShell
  openWindow(options: WindowOptions): Promise<DesktopWindow>
  windows(): readonly DesktopWindow[]
}

/** What the bridge script finds as the global `desktopShell` while it runs, and never the page. */
export type BridgeRuntime = {
  readonly platform: string
  /** Byte arrays among the arguments travel as bytes, and lists of files arrive as `PageFile`s. */
  invoke(channel: string, ...args: unknown[]): Promise<unknown>
  sendSynchronously(channel: string): unknown
  on(channel: string, receiver: (payload: unknown) => void): void
  off(channel: string, receiver: (payload: unknown) => void): void
  exposeInPage(name: string, value: object): void
}
