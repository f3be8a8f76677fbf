import type { BridgeRuntime } from '../platform.ts'

/** What the page says to the main process, as text. */
export type PageMessage =
  | {
      kind: 'invoke'
      id: number
      channel: string
      args: unknown[]
      bytes: ByteArgument[]
      files: FilesArgument[]
    }
  | { kind: 'close' }
  | { kind: 'leave-full-screen' }
  | { kind: 'navigation' | 'new-window'; url: string }
  | { kind: 'visibility'; isVisible: boolean }

/** A byte array travels beside its message, under a token of its own. */
export type ByteArgument = { index: number; token: string }

/** Files stay in the page, where the main process looks at them itself. */
export type FilesArgument = { index: number; list: number }

/** What the main process says to the page. */
export type ShellMessage =
  | { kind: 'reply'; id: number; value?: unknown }
  | { kind: 'failure'; id: number; message: string }
  | { kind: 'event'; channel: string; payload?: unknown }

export type PageScriptSettings = {
  /** The property that carries the page's messages away, and the one that receives answers. */
  bindingName: string
  receiverName: string
  bytesPath: string
  platform: string
  synchronousAnswers: Record<string, unknown>
}

type Element = { matches(selector: string): boolean }

type Link = { href: string; target: string; protocol: string; origin: string }

type InputEvent = {
  readonly type: string
  readonly button: number
  readonly key: string
  readonly ctrlKey: boolean
  readonly metaKey: boolean
  readonly shiftKey: boolean
  readonly defaultPrevented: boolean
  composedPath(): readonly object[]
  preventDefault(): void
}

/** The little that is used of the page's window. The main process has no types for pages. */
export type PageWindow = {
  [name: string]: unknown
  top: unknown
  open: unknown
  location: { href: string; origin: string }
  document: { visibilityState: string; fullscreenElement: unknown; exitFullscreen(): Promise<void> }
  navigator: { keyboard?: { lock(keys: string[]): Promise<void>; unlock(): void } }
  reportError(error: unknown): void
  addEventListener(type: string, listener: (event: InputEvent) => void, isFirst?: boolean): void
}

/**
 * Runs in the page before the page's own scripts. Only the text of this function arrives there, so
 * it can use nothing that lies outside of it.
 */
export const startInPage = (
  page: PageWindow,
  settings: PageScriptSettings,
): BridgeRuntime | undefined => {
  const post = page[settings.bindingName] as (text: string) => void
  delete page[settings.bindingName]
  if (page.top !== page) return undefined

  const calls = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>()
  const receivers = new Map<string, ((payload: unknown) => void)[]>()
  const fileLists = new Map<number, readonly File[]>()
  let lastId = 0

  // Pages wrap the global one to watch their own traffic.
  const browserFetch = fetch

  const tell = (message: PageMessage): void => post(JSON.stringify(message))

  const call = (say: (id: number) => void): Promise<unknown> =>
    new Promise((resolve, reject) => {
      const id = ++lastId
      calls.set(id, { resolve, reject })
      say(id)
    })

  const settle = (
    id: number,
    end: (caller: { resolve(value: unknown): void; reject(error: Error): void }) => void,
  ): void => {
    const caller = calls.get(id)
    calls.delete(id)
    if (caller) end(caller)
  }

  const publish = (channel: string, payload: unknown): void => {
    for (const receiver of receivers.get(channel) ?? []) {
      try {
        receiver(payload)
      } catch (error) {
        // One failing receiver must not keep the others from hearing.
        page.reportError(error)
      }
    }
  }

  const receive = (text: string): void => {
    const message = JSON.parse(text) as ShellMessage
    if (message.kind === 'event') publish(message.channel, message.payload)
    else if (message.kind === 'reply') settle(message.id, ({ resolve }) => resolve(message.value))
    else settle(message.id, ({ reject }) => reject(new Error(message.message)))
  }

  const takeFiles = (list: number): readonly File[] | undefined => {
    const files = fileLists.get(list)
    fileLists.delete(list)
    return files
  }

  const areFiles = (value: unknown): value is File[] =>
    Array.isArray(value) && value.length > 0 && value.every((item) => item instanceof File)

  const upload = async (
    id: number,
    token: string,
    bytes: Uint8Array<ArrayBuffer>,
  ): Promise<void> => {
    try {
      const answer = await browserFetch(settings.bytesPath + token, { method: 'POST', body: bytes })
      if (!answer.ok) throw new Error(`Bytes were refused with status ${answer.status}`)
    } catch (error) {
      settle(id, ({ reject }) => reject(error as Error))
    }
  }

  const invoke = (channel: string, ...args: unknown[]): Promise<unknown> =>
    call((id) => {
      const bytes: ByteArgument[] = []
      const files: FilesArgument[] = []
      const plainArgs = args.map((value, index) => {
        if (areFiles(value)) {
          const list = ++lastId
          fileLists.set(list, [...value])
          files.push({ index, list })
          return null
        }
        if (!(value instanceof ArrayBuffer) && !ArrayBuffer.isView(value)) return value
        const token = crypto.randomUUID()
        bytes.push({ index, token })
        void upload(id, token, value as Uint8Array<ArrayBuffer>)
        return null
      })
      tell({ kind: 'invoke', id, channel, args: plainArgs, bytes, files })
    })

  const freeze = (value: object): void => {
    for (const part of Object.values(value)) if (part instanceof Object) freeze(part)
    Object.freeze(value)
  }

  const requestWindow = (url: string): void => tell({ kind: 'new-window', url })

  // A browser would open windows and other programs by itself. Here, the main process decides.
  const followLink = (event: InputEvent): void => {
    if (event.defaultPrevented || (event.type === 'auxclick' && event.button !== 1)) return
    const link = event.composedPath().find((part) => 'href' in part && 'target' in part) as
      | Link
      | undefined
    if (!link?.href) return
    const opensWindow =
      event.type === 'auxclick' ||
      event.ctrlKey ||
      event.metaKey ||
      event.shiftKey ||
      !['', '_self', '_top', '_parent'].includes(link.target)
    if (opensWindow) requestWindow(link.href)
    else if (['blob:', 'data:', 'javascript:'].includes(link.protocol)) return
    else if (link.origin === page.location.origin) return
    else tell({ kind: 'navigation', url: link.href })
    event.preventDefault()
  }

  // Each of these would open a window or a question of the browser's own.
  const refuseBrowserKeys = (event: InputEvent): void => {
    const commands = event.shiftKey ? ['j', 'n', 't'] : ['h', 'j', 'n', 't', 'u']
    const isForBrowser =
      event.key === 'F7' ||
      (event.ctrlKey && commands.includes(event.key.toLowerCase())) ||
      (event.shiftKey && event.key === 'Escape')
    if (isForBrowser) event.preventDefault()
  }

  const closeByKey = (event: InputEvent): void => {
    if (event.ctrlKey && event.key.toLowerCase() === 'w') tell({ kind: 'close' })
  }

  // The browser's menu is about web pages, but text fields need its editing commands.
  const refuseBrowserMenu = (event: InputEvent): void => {
    const fields = 'input, textarea, [contenteditable]:not([contenteditable="false"])'
    const isInField = event
      .composedPath()
      .some((part) => 'matches' in part && (part as Element).matches(fields))
    if (!isInField) event.preventDefault()
  }

  // A window without the browser's commands does not leave full screen by itself.
  const exitFullscreen = page.document.exitFullscreen.bind(page.document)
  const leaveFullScreen = (): Promise<void> => {
    tell({ kind: 'leave-full-screen' })
    return exitFullscreen()
  }

  const followFullScreen = (): void => {
    const { keyboard } = page.navigator
    // Unless it is locked, the browser keeps this key to itself.
    if (page.document.fullscreenElement) keyboard?.lock(['Escape']).catch(() => {})
    else keyboard?.unlock()
  }

  const leaveFullScreenByKey = (event: InputEvent): void => {
    if (page.document.fullscreenElement && ['Escape', 'F11'].includes(event.key)) {
      void leaveFullScreen()
    }
  }

  page.document.exitFullscreen = leaveFullScreen
  page.addEventListener('fullscreenchange', followFullScreen)
  page.addEventListener('keydown', leaveFullScreenByKey, true)
  page.addEventListener('contextmenu', refuseBrowserMenu)
  page.addEventListener('click', followLink)
  page.addEventListener('auxclick', followLink)
  page.addEventListener('keydown', refuseBrowserKeys)
  page.addEventListener('keydown', closeByKey)
  page.addEventListener('visibilitychange', () => {
    tell({ kind: 'visibility', isVisible: page.document.visibilityState === 'visible' })
  })
  page.open = (url: unknown = 'about:blank') => {
    requestWindow(new URL(String(url), page.location.href).href)
    return null
  }
  Object.defineProperty(page, settings.receiverName, { value: { receive, takeFiles } })

  return {
    platform: settings.platform,
    invoke,
    sendSynchronously: (channel) => settings.synchronousAnswers[channel],
    on(channel, receiver) {
      receivers.set(channel, [...(receivers.get(channel) ?? []), receiver])
    },
    off(channel, receiver) {
      const all = receivers.get(channel) ?? []
      const index = all.indexOf(receiver)
      receivers.set(
        channel,
        all.filter((_, position) => position !== index),
      )
    },
    exposeInPage(name, value) {
      freeze(value)
      Object.defineProperty(page, name, { value, enumerable: true })
    },
  }
}
