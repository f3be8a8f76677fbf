import type { EditorDocument } from '@kavrix/editor-document'

const CLIP_SAVE_DEBOUNCE_MS = 1_500
const CLIP_SAVE_RETRY_BASE_MS = 1_000
const CLIP_SAVE_RETRY_MAX_MS = 30_000

/**
 * The revision that holds the document. "behind": it has to be saved anew. "refused": it was
 * dropped. "held": it waits for the person to choose a version.
 */
export type ClipSaveOutcome = { revision: number } | 'behind' | 'refused' | 'held'

/** One project's unsaved work, as the queue sees it. */
export type ClipSaves = {
  projectId: string
  /** The newest document, while it is unsaved. */
  unsaved: () => EditorDocument | undefined
  /** Saves this one, be it the newest or older. A rejection means that it is worth another try. */
  save: (document: EditorDocument) => Promise<ClipSaveOutcome>
  /** Told once, when the retries begin. */
  reportDelay: () => void
  /** Gives the copy up, leaving it on this computer for the editor to find. */
  release: () => Promise<void>
}

type ClipSaveEntry = {
  saves: ClipSaves
  timer?: ReturnType<typeof setTimeout>
  isSaving: boolean
  isHeld: boolean
  isRetrying: boolean
  endBackOff?: () => void
  flushWaiters: ((isSaved: boolean) => void)[]
  dependants: Dependant[]
}

/** Somebody who can do nothing without the changes, and wants none that come after them. */
type Dependant = PromiseWithResolvers<number | undefined> & { document: EditorDocument | undefined }

const entries = new Map<string, ClipSaveEntry>()
const listeners = new Set<() => void>()

export function hasPendingClipSaves(): boolean {
  return entries.values().some(({ isHeld }) => !isHeld)
}

export function hasUnsavedClip(projectId: string): boolean {
  return entries.has(projectId)
}

/** From a save's first failure until one goes through. */
export function isClipSaveRetrying(projectId: string): boolean {
  return entries.get(projectId)?.isRetrying ?? false
}

/**
 * Hurries a project's save and waits it out, through every retry and question. Gives the revision
 * that holds what is unsaved now, whatever is changed meanwhile; nothing when that is the newest
 * one. Rejects when the changes cannot be saved.
 */
export function whenClipSaved(projectId: string): Promise<number | undefined> {
  const entry = entries.get(projectId)
  if (!entry) return Promise.resolve(undefined)
  const saved = Promise.withResolvers<number | undefined>()
  entry.dependants.push({ ...saved, document: entry.saves.unsaved() })
  void flushClipSaves(projectId)
  return saved.promise
}

export function isClipSaveAwaited(projectId: string): boolean {
  return (entries.get(projectId)?.dependants.length ?? 0) > 0
}

/** For a person who will not say which version counts. */
export function endClipSaveWaits(projectId: string): void {
  const entry = entries.get(projectId)
  if (entry) answerDependants(entry, false)
}

export function subscribeClipSavesPending(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function scheduleClipSave(saves: ClipSaves): void {
  const entry = enqueue(saves, { isHeld: false })
  entry.timer = setTimeout(() => startSaving(entry), CLIP_SAVE_DEBOUNCE_MS)
}

/** For a copy that may not be saved unasked, but that a flush must not overlook. */
export function holdClipSave(saves: ClipSaves): void {
  enqueue(saves, { isHeld: true })
}

/** Saves now, and says whether everything was saved. One failed attempt ends the wait. */
export async function flushClipSaves(projectId?: string): Promise<boolean> {
  const outcomes = entriesOf(projectId).map(
    (entry) =>
      new Promise<boolean>((resolve) => {
        entry.flushWaiters.push(resolve)
        startSaving(entry)
        entry.endBackOff?.()
      }),
  )
  return (await Promise.all(outcomes)).every(Boolean)
}

/** A flush that nobody waits for; a question that was put off is not asked again. */
export function hurryClipSaves(projectId?: string): void {
  for (const { saves, isHeld } of entriesOf(projectId)) {
    if (!isHeld) void flushClipSaves(saves.projectId)
  }
}

/** Before the editor opens a project: what cannot be saved becomes its work, and retries end. */
export async function handOverClipSaves(projectId: string): Promise<void> {
  if (!entries.get(projectId)?.isHeld) await flushClipSaves(projectId)
  const entry = entries.get(projectId)
  if (!entry) return
  clearTimer(entry)
  dequeue(entry, false)
  const released = entry.saves.release()
  entry.endBackOff?.()
  await released
}

function entriesOf(projectId: string | undefined): ClipSaveEntry[] {
  const all = [...entries.values()]
  return projectId === undefined ? all : all.filter(({ saves }) => saves.projectId === projectId)
}

function enqueue(saves: ClipSaves, { isHeld }: { isHeld: boolean }): ClipSaveEntry {
  const entry = entries.get(saves.projectId) ?? {
    saves,
    isHeld,
    isSaving: false,
    isRetrying: false,
    flushWaiters: [],
    dependants: [],
  }
  entries.set(saves.projectId, Object.assign(entry, { saves, isHeld }))
  clearTimer(entry)
  tellListeners()
  return entry
}

function dequeue(entry: ClipSaveEntry, isSaved: boolean): void {
  if (entries.get(entry.saves.projectId) === entry) entries.delete(entry.saves.projectId)
  answerDependants(entry, isSaved)
  tellListeners()
}

function answerDependants(entry: ClipSaveEntry, isSaved: boolean): void {
  for (const { resolve, reject } of entry.dependants.splice(0)) {
    if (isSaved) resolve(undefined)
    else reject(new Error('The changes could not be saved'))
  }
}

function giveRevision(entry: ClipSaveEntry, saved: EditorDocument, revision: number): void {
  const served = entry.dependants.filter(({ document }) => document === saved)
  entry.dependants = entry.dependants.filter((dependant) => !served.includes(dependant))
  for (const { resolve } of served) resolve(revision)
}

function startSaving(entry: ClipSaveEntry): void {
  clearTimer(entry)
  if (!entry.isSaving) void saveUntilDone(entry)
}

/** What somebody waits for comes first. Otherwise a change made during a save waits for its own pause. */
function nextToSave({ saves, timer, flushWaiters, dependants }: ClipSaveEntry) {
  const unsaved = saves.unsaved()
  const isDue = timer === undefined || flushWaiters.length > 0 || dependants.length > 0
  return unsaved && isDue ? (dependants[0]?.document ?? unsaved) : undefined
}

async function saveUntilDone(entry: ClipSaveEntry): Promise<void> {
  entry.isSaving = true
  entry.isHeld = false
  tellListeners()
  let failures = 0
  let end: 'refused' | 'held' | undefined
  for (let document = nextToSave(entry); document && !end; document = nextToSave(entry)) {
    clearTimer(entry)
    try {
      const outcome = await entry.saves.save(document)
      if (outcome === 'refused' || outcome === 'held') end = outcome
      else if (outcome !== 'behind') giveRevision(entry, document, outcome.revision)
      failures = 0
      setRetrying(entry, false)
    } catch {
      if (!entry.isRetrying) entry.saves.reportDelay()
      failures += 1
      setRetrying(entry, true)
      releaseWaiters(entry, false)
      await backOff(entry, failures)
    }
  }
  // A change made meanwhile does not bring it back.
  if (end === 'refused') answerDependants(entry, false)
  entry.isSaving = false
  entry.isHeld = end === 'held'
  if (entry.isHeld) clearTimer(entry)
  if (entry.isHeld || entry.timer !== undefined) tellListeners()
  else dequeue(entry, !end)
  releaseWaiters(entry, !end)
}

function setRetrying(entry: ClipSaveEntry, isRetrying: boolean): void {
  if (entry.isRetrying === isRetrying) return
  entry.isRetrying = isRetrying
  tellListeners()
}

function backOff(entry: ClipSaveEntry, failures: number): Promise<void> {
  const waitMs = Math.min(CLIP_SAVE_RETRY_MAX_MS, CLIP_SAVE_RETRY_BASE_MS * 2 ** (failures - 1))
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, waitMs)
    entry.endBackOff = () => {
      clearTimeout(timer)
      resolve()
    }
  })
}

function clearTimer(entry: ClipSaveEntry): void {
  clearTimeout(entry.timer)
  entry.timer = undefined
}

function releaseWaiters(entry: ClipSaveEntry, isSaved: boolean): void {
  for (const release of entry.flushWaiters.splice(0)) release(isSaved)
}

function tellListeners(): void {
  for (const listener of listeners) listener()
}
