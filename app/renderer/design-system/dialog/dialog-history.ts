/** An open dialog's place in the browser history. Ids grow towards the top. */
export type DialogHistoryEntry = {
  readonly id: number
  readonly close: () => void
  isGone: boolean
}

export type DialogHistory = {
  /** Gives an opened dialog its history entry; a step back then calls `close`. */
  register: (close: () => void) => DialogHistoryEntry
  /** Takes the entry of a closed dialog back out of the history. */
  unregister: (entry: DialogHistoryEntry) => void
}

// Whose step a popstate event answers: the router's own, or the removal of a closed dialog's entry.
type PendingStep = 'router' | 'dialog'

const BELOW_EVERY_ID = -1

function dialogIdOf(state: unknown): number {
  const id = (state as { dialogId?: unknown } | null)?.dialogId
  return typeof id === 'number' ? id : BELOW_EVERY_ID
}

/**
 * Makes a step back close the topmost dialog. It has to exist before the router does: its listener
 * must see each step first, and it lets the router see only those steps that change the address.
 */
export function createDialogHistory(view: Window & typeof globalThis): DialogHistory {
  const { history, location, navigation } = view
  const native = {
    push: history.pushState.bind(history),
    replace: history.replaceState.bind(history),
    go: history.go.bind(history),
  }
  let openEntries: DialogHistoryEntry[] = []
  const pendingSteps: PendingStep[] = []
  const waiting: (() => void)[] = []
  // After a reload the current state may still carry the id of a dialog that was open before it.
  const firstId = dialogIdOf(history.state) + 1
  let nextId = firstId
  let shownAddress = location.href

  // A step takes a while to arrive; what is written meanwhile would land above the wrong entry.
  function whenSettled(run: () => void): void {
    if (pendingSteps.length > 0) waiting.push(run)
    else run()
  }

  function runWaiting(): void {
    while (pendingSteps.length === 0 && waiting.length > 0) waiting.shift()!()
  }

  function step(kind: PendingStep, distance: number): void {
    pendingSteps.push(kind)
    native.go(distance)
  }

  /** A reload closes the dialogs but keeps their entries, on which a step back would be lost. */
  function stepOffReloadedDialogs(): void {
    const id = dialogIdOf(history.state)
    const isLeftOver = id > BELOW_EVERY_ID && id < firstId
    if (isLeftOver && navigation.currentEntry?.index) step('dialog', -1)
  }

  history.pushState = (state, title, url) =>
    whenSettled(() => {
      native.push(state, title, url)
      shownAddress = location.href
    })

  history.replaceState = (state, title, url) =>
    whenSettled(() => {
      const id = dialogIdOf(history.state)
      const isMarkLost = id > BELOW_EVERY_ID && dialogIdOf(state) === BELOW_EVERY_ID
      native.replace(isMarkLost ? { ...state, dialogId: id } : state, title, url)
      shownAddress = location.href
    })

  history.go = (delta) => {
    if (!delta) return native.go(0)
    whenSettled(() => {
      // Open dialogs lie above the page that the router counts from.
      const distance = delta - openEntries.length
      const index = navigation.currentEntry?.index ?? 0
      // A step that leads nowhere would never arrive.
      if (!navigation.entries()[index + distance]) return
      openEntries = []
      step('router', distance)
    })
  }

  view.addEventListener('popstate', (event) => {
    const kind = pendingSteps.shift()
    // The router must have seen its own step before anything else is written.
    if (kind) setTimeout(runWaiting)
    if (kind === 'dialog') {
      event.stopImmediatePropagation()
      if (pendingSteps.length === 0 && location.href !== shownAddress) {
        native.replace(history.state, '', shownAddress)
      }
      if (pendingSteps.length === 0) stepOffReloadedDialogs()
      return
    }
    const id = dialogIdOf(event.state)
    if (kind === 'router' || location.href !== shownAddress) shownAddress = location.href
    else if (openEntries.length > 0 || id > BELOW_EVERY_ID) event.stopImmediatePropagation()
    while (openEntries.length > 0 && openEntries.at(-1)!.id > id) openEntries.pop()!.close()
  })

  stepOffReloadedDialogs()

  return {
    register(close) {
      const entry: DialogHistoryEntry = { id: nextId++, close, isGone: false }
      whenSettled(() => {
        if (entry.isGone) return
        openEntries.push(entry)
        native.push({ ...history.state, dialogId: entry.id }, '', location.href)
      })
      return entry
    },
    unregister(entry) {
      entry.isGone = true
      if (!openEntries.includes(entry)) return
      openEntries = openEntries.filter((other) => other !== entry)
      if (dialogIdOf(history.state) === entry.id) step('dialog', -1)
    },
  }
}

let pageHistory: DialogHistory | undefined

/**
 * The page's one dialog history. The page calls this before it creates its router: on a window even
 * capturing listeners run in the order in which they were added.
 */
export function dialogHistory(): DialogHistory {
  pageHistory ??= createDialogHistory(window)
  return pageHistory
}
