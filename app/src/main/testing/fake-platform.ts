/*
 * Gives tests a desktop platform that lives in memory. A fake pairs what the code under test calls
 * with controls for the test: calls are recorded in arrays and maps, and the test sends the
 * notices. createNotice carries those notices, createFakeWindow builds a window on it, and
 * createFakePlatform keeps the windows, the registered handlers and the prepared dialog answers. A
 * recorded quit() sends no notice of its own; the test does that with beginQuit.
 */
import type {
  Application,
  DesktopPlatform,
  DesktopWindow,
  MessageEvent,
  NavigationTarget,
  PrivilegedScheme,
  Question,
  QuitNotification,
  SchemeHandler,
  WindowContents,
  WindowOptions,
} from '@kavrix/desktop-shell'

/**
 * Listeners run one after the other inside notify, so their synchronous effects are visible as
 * soon as it returns; promises that they return are not awaited. The set keeps a listener once,
 * however often it subscribes.
 */
const createNotice = <Payload>() => {
  const listeners = new Set<(payload: Payload) => void>()
  return {
    subscribe: (listener: (payload: Payload) => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    notify: (payload: Payload) => {
      for (const listener of listeners) listener(payload)
    },
  }
}

export type FakeWindow = ReturnType<typeof createFakeWindow>

/**
 * The code under test holds the window, and the rest of the result is for the test. Both work on
 * the same state, decisions and records.
 */
const createFakeWindow = (id: number, options: WindowOptions) => {
  const readyToShow = createNotice<void>()
  const closed = createNotice<void>()
  const finishedLoading = createNotice<void>()
  const pageReplaced = createNotice<void>()
  const newWindowRequest = createNotice<string>()
  const repeatedCrash = createNotice<void>()
  const sent: { channel: string; payload: unknown }[] = []
  const history: string[] = []
  const state = { isLoading: true, isDestroyed: false }
  // Until the code registers its own decisions, navigation is allowed and a refused unload is
  // answered with false.
  let decideNavigation: (target: NavigationTarget) => 'allow' | 'cancel' = () => 'allow'
  let decideUnload: () => Promise<boolean> = () => Promise.resolve(false)

  const contents: WindowContents = {
    id,
    send: (channel, payload) => void sent.push({ channel, payload }),
    isDestroyed: () => state.isDestroyed,
    isLoading: () => state.isLoading,
    onFinishedLoading: finishedLoading.subscribe,
    onPageReplaced: pageReplaced.subscribe,
    // Only the latest decision counts, and the returned function does not take it back.
    onNavigation: (decide) => {
      decideNavigation = decide
      return () => {}
    },
    onNewWindowRequest: newWindowRequest.subscribe,
  }
  const window: DesktopWindow = {
    contents,
    // Resolves at once but leaves isLoading true until the test calls finishLoading.
    load: (url) => {
      history.push(`load ${url}`)
      return Promise.resolve()
    },
    show: () => void history.push('show'),
    focus: () => void history.push('focus'),
    restore: () => void history.push('restore'),
    isMinimized: () => false,
    // Tells the listeners that the window closed but leaves isDestroyed as it is; destroy() sets
    // that too.
    close: () => closed.notify(),
    onReadyToShow: readyToShow.subscribe,
    onClosed: closed.subscribe,
    onRepeatedCrash: repeatedCrash.subscribe,
    onUnloadRefused: (decide) => {
      decideUnload = decide
      return () => {}
    },
  }
  return {
    window,
    options,
    sent,
    /** What was asked of the window, in order. */
    history,
    becomeReady: () => readyToShow.notify(),
    finishLoading() {
      // The state changes before the notice, so a listener that asks isLoading() already gets
      // false.
      state.isLoading = false
      finishedLoading.notify()
    },
    destroy() {
      state.isDestroyed = true
      closed.notify()
    },
    navigate: (url: string, isRedirect = false) => decideNavigation({ url, isRedirect }),
    requestWindow: newWindowRequest.notify,
    replacePage: () => pageReplaced.notify(),
    crashAgain: () => repeatedCrash.notify(),
    refuseUnload: () => decideUnload(),
  }
}

/** A platform in memory: tests play the operating system and the page. */
export const createFakePlatform = (settings: Partial<Application> = {}) => {
  const openUrl = createNotice<string>()
  const secondInstance = createNotice<readonly string[]>()
  const allWindowsClosed = createNotice<void>()
  const activate = createNotice<void>()
  const aboutToQuit = createNotice<QuitNotification>()
  const quitRefused = createNotice<void>()
  // Opened windows are added here and a closed one stays in the list, so the ids 1, 2, 3 are not
  // given out twice.
  const windows: FakeWindow[] = []
  const schemes = new Map<string, SchemeHandler>()
  const privileged: PrivilegedScheme[] = []
  const handlers = new Map<string, (event: MessageEvent, args: readonly unknown[]) => unknown>()
  const answers = new Map<string, () => unknown>()
  const asked: Question[] = []
  const opened: string[] = []
  const revealed: string[] = []
  const log: string[] = []
  /** What the person answers in the dialogs, in order. */
  const replies = { files: [] as string[][], saves: [] as (string | undefined)[], choice: 0 }
  const suggestedPaths: string[] = []

  // The settings are spread last into the application, so a test can replace any member of it, a
  // subscription too.
  const platform: DesktopPlatform = {
    application: {
      version: '0.1.8',
      isPackaged: false,
      folder: '/application',
      arguments: [],
      locale: 'en-US',
      whenReady: () => Promise.resolve(),
      requestSingleInstanceLock: () => Promise.resolve(true),
      pathOf: (folder) => `/home/person/${folder}`,
      registerAsHandlerOf: () => Promise.resolve(true),
      quit: () => void log.push('quit'),
      exit: (code) => void log.push(`exit ${code}`),
      onOpenUrl: openUrl.subscribe,
      onSecondInstance: secondInstance.subscribe,
      onAllWindowsClosed: allWindowsClosed.subscribe,
      onActivate: activate.subscribe,
      onAboutToQuit: aboutToQuit.subscribe,
      onQuitRefused: quitRefused.subscribe,
      ...settings,
    },
    schemes: {
      registerPrivileged: (added) => void privileged.push(...added),
      handle: (scheme, handler) => void schemes.set(scheme, handler),
    },
    messages: {
      handle: (channel, handler) => void handlers.set(channel, handler),
      answerSynchronously: (channel, answer) => void answers.set(channel, answer),
    },
    dialogs: {
      // Each call takes the next prepared answer; with none left, the person has chosen no files.
      openFiles: () => Promise.resolve(replies.files.shift() ?? []),
      saveFile: (_owner, { suggestedPath }) => {
        suggestedPaths.push(suggestedPath)
        return Promise.resolve(replies.saves.shift())
      },
      ask: (_owner, question) => {
        asked.push(question)
        // The choice is not used up: it answers every question until the test changes it.
        return Promise.resolve(replies.choice)
      },
    },
    shell: {
      openExternal: (url) => Promise.resolve(void opened.push(url)),
      showInFolder: (path) => Promise.resolve(void revealed.push(path)),
    },
    openWindow: (options) => {
      const created = createFakeWindow(windows.length + 1, options)
      windows.push(created)
      return Promise.resolve(created.window)
    },
    windows: () => windows.map(({ window }) => window),
  }

  // A request without a window gets a throwaway one whose id 0 matches no opened window, as those
  // start at 1.
  const contentsOf = (window: FakeWindow | undefined): WindowContents =>
    (window ?? createFakeWindow(0, {} as WindowOptions)).window.contents

  return {
    platform,
    windows,
    schemes,
    privileged,
    handlers,
    answers,
    asked,
    opened,
    revealed,
    log,
    replies,
    suggestedPaths,
    openUrl: openUrl.notify,
    startSecondInstance: secondInstance.notify,
    closeAllWindows: () => allWindowsClosed.notify(),
    activate: () => activate.notify(),
    beginQuit: aboutToQuit.notify,
    refuseQuit: () => quitRefused.notify(),
    /** Sends a request as a page at this address would. */
    request: async (
      channel: string,
      args: readonly unknown[] = [],
      { url = 'app://kavrix/home', window = windows[0] } = {},
    ): Promise<unknown> => {
      // Only handlers registered with messages.handle are looked up, not the synchronous answers.
      // As the function is async, a missing handler or one that throws becomes a rejected promise.
      const handler = handlers.get(channel)
      if (!handler) throw new Error(`Nobody handles ${channel}`)
      return handler({ senderFrame: { url }, contents: contentsOf(window) }, args)
    },
  }
}
