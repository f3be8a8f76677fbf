/*
 * Checks the dialog history against real session histories, each in an iframe with its own router.
 * `startPage` wires the two together, `openDialog` stands for a dialog component, and `pressBack`
 * for the user. History steps arrive asynchronously, so most outcomes are polled; positions are
 * compared with `clipsIndex`, the entry on which each test begins.
 */
import { createBrowserRouter, type DataRouter } from 'react-router'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { createDialogHistory, type DialogHistory } from './dialog-history.ts'

// Each test has a page of its own with a real router, which starts on /home and goes to /clips.
let frame: HTMLIFrameElement
let page: Window & typeof globalThis
let router: DataRouter
let dialogs: DialogHistory
let pagesShown: string[]
let clipsIndex: number

/**
 * The dialog history comes before the router, so that its popstate listener runs first and can
 * keep steps from the router. After a reload both must be made anew, as the old document's
 * listeners are gone.
 */
function startPage(): void {
  page = frame.contentWindow as typeof page
  dialogs = createDialogHistory(page)
  router = createBrowserRouter([{ path: '*' }], { window: page })
  pagesShown = []
  router.subscribe(({ location, navigation }) => {
    if (navigation.state === 'idle') pagesShown.push(location.pathname + location.search)
  })
}

function frameLoaded(): Promise<unknown> {
  return new Promise((resolve) => {
    frame.addEventListener('load', resolve, { once: true })
  })
}

/**
 * The Navigation API tells the position within the history, which `history.length` does not.
 */
const historyIndex = () => page.navigation.currentEntry!.index

beforeEach(async () => {
  frame = document.createElement('iframe')
  frame.src = '/home'
  document.body.append(frame)
  await frameLoaded()
  startPage()
  await router.navigate('/clips')
  // Drops what the router reported on the way to /clips, so that tests see only later pages.
  pagesShown = []
  clipsIndex = historyIndex()
})

afterEach(() => {
  router.dispose()
  frame.remove()
})

/**
 * `close` unregisters as a closing component would. After Back the entry is already off the open
 * list, so this takes no second step.
 */
function openDialog() {
  const close = vi.fn(() => closeFromCode())
  const entry = dialogs.register(close)
  const closeFromCode = () => dialogs.unregister(entry)
  return { close, closeFromCode }
}

/** A step by the user's own Back key, which passes by the page's `history.go`. */
async function pressBack(): Promise<void> {
  await page.navigation.back().committed
}

describe('with dialogs open', () => {
  test('Back closes them one by one from the top, and only then leaves the page', async () => {
    const lower = openDialog()
    const upper = openDialog()
    await pressBack()
    await expect.poll(() => upper.close.mock.calls.length).toBe(1)
    expect(lower.close).not.toHaveBeenCalled()
    await pressBack()
    await expect.poll(() => lower.close.mock.calls.length).toBe(1)
    expect(pagesShown).toEqual([])
    await pressBack()
    await expect.poll(() => pagesShown).toEqual(['/home'])
  })

  test('closing the top one from code takes its entry back unseen by the router', async () => {
    const lower = openDialog()
    openDialog().closeFromCode()
    // Two dialogs stood at two above /clips; taking one entry back leaves one.
    await expect.poll(historyIndex).toBe(clipsIndex + 1)
    await pressBack()
    await expect.poll(() => lower.close.mock.calls.length).toBe(1)
    expect(pagesShown).toEqual([])
  })

  test('the entry of a lower one that closed first is passed over', async () => {
    const lower = openDialog()
    const upper = openDialog()
    lower.closeFromCode()
    await pressBack()
    await expect.poll(() => upper.close.mock.calls.length).toBe(1)
    // The lower entry could not be removed from beneath the upper one, so the first Back landed on
    // it and this one steps down to /clips.
    await pressBack()
    await expect.poll(historyIndex).toBe(clipsIndex)
    expect(lower.close).not.toHaveBeenCalled()
    expect(pagesShown).toEqual([])
  })

  test('one that opens while another is closing keeps its entry', async () => {
    const first = openDialog()
    first.closeFromCode()
    const second = openDialog()
    // Ids start at 0 in a fresh history, so 1 is the second dialog. Its push waited for the first
    // one's step back and therefore lands directly above /clips.
    await expect.poll(() => page.history.state.dialogId).toBe(1)
    expect(historyIndex()).toBe(clipsIndex + 1)
    await pressBack()
    await expect.poll(() => second.close.mock.calls.length).toBe(1)
  })

  test('a replaced address keeps the dialog closable', async () => {
    const dialog = openDialog()
    // The router's new state has no `dialogId`; the patched `replaceState` carries the old one
    // over.
    await router.navigate('/clips?sort=name', { replace: true })
    pagesShown = []
    await pressBack()
    await expect.poll(() => dialog.close.mock.calls.length).toBe(1)
  })

  test('the router steps from the page below them', async () => {
    const dialog = openDialog()
    dialog.closeFromCode()
    openDialog()
    await expect.poll(() => page.history.state.dialogId).toBe(1)
    await router.navigate(-1)
    await expect.poll(() => pagesShown.at(-1)).toBe('/home')
    // The router's -1 is lengthened by the one open dialog to -2, from one above /clips to one
    // below it.
    expect(historyIndex()).toBe(clipsIndex - 1)
  })

  test('a page chosen in one is one step away from the page below', async () => {
    const dialog = openDialog()
    dialog.closeFromCode()
    await router.navigate('/projects')
    await expect.poll(() => page.location.pathname).toBe('/projects')
    // The push waited until the dialog's entry had been stepped off, and so took its place in the
    // history.
    expect(historyIndex()).toBe(clipsIndex + 1)
    await pressBack()
    await expect.poll(() => pagesShown.at(-1)).toBe('/clips')
  })

  test('a reload takes their entries away, and later ones still hear Back', async () => {
    openDialog()
    openDialog()
    // Listening starts before the reload, so that its load event cannot be missed.
    const isReloaded = frameLoaded()
    router.dispose()
    page.location.reload()
    await isReloaded
    startPage()
    const dialog = openDialog()
    // The reloaded state still carries id 1, so new ids start at 2. The history first steps off
    // both leftover entries, one at a time, and only then writes this one.
    await expect.poll(() => page.history.state.dialogId).toBe(2)
    expect(historyIndex()).toBe(clipsIndex + 1)
    await pressBack()
    await expect.poll(() => dialog.close.mock.calls.length).toBe(1)
    await pressBack()
    await expect.poll(() => pagesShown).toEqual(['/home'])
  })
})

test('"Leave anyway" leaves although a dialog asked the question', async () => {
  router.getBlocker('unsaved', () => true)
  await pressBack()
  await expect.poll(() => router.state.blockers.get('unsaved')?.state).toBe('blocked')
  // The router undoes a blocked Back by stepping forward again; the question may only open once
  // that has arrived.
  await expect.poll(historyIndex).toBe(clipsIndex)
  const question = openDialog()
  question.closeFromCode()
  // The question's own step back is still under way here, so the router's step to /home has to
  // wait for it. Both the router and the window are checked, since they could end on different
  // pages.
  router.state.blockers.get('unsaved')!.proceed!()
  await expect.poll(() => router.state.location.pathname).toBe('/home')
  await expect.poll(() => page.location.pathname).toBe('/home')
})
