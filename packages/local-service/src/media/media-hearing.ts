import { mkdir, rm } from 'node:fs/promises'
import { join } from 'node:path'

import type { Listener } from '@kavrix/speech'

import type { Storage } from '../storage/storage.ts'
import { openHearingNotes } from './hearing-notes.ts'
import type { StoredMedia } from './media-record.ts'
import type { MediaTools } from './media-tools.ts'
import type { SpokenWord } from './speech.ts'

export type Hearing =
  | { kind: 'heard'; words: SpokenWord[] }
  | { kind: 'silent' }
  | { kind: 'unknown-language' }

export type HearingOptions = {
  signal?: AbortSignal
  /** Told now and then how long the rest will take. */
  onProgress?: (remainingMs: number) => void
}

export type MediaHearing = (media: StoredMedia, options: HearingOptions) => Promise<Hearing>

type Collaborators = {
  /** For what was heard of a media until the service ended. */
  notesFolder: string
  storage: Storage
  tools: MediaTools
  listener: Listener
  /** Ends all hearing. */
  stopped: AbortSignal
}

type SharedHearing = {
  outcome: Promise<Hearing>
  callers: Set<HearingOptions>
  controller: AbortController
}

/** Hears a media once for all who ask meanwhile, and stops when the last of them gives up. */
export function createMediaHearing(
  { notesFolder, storage, tools, listener, stopped }: Collaborators,
  now: () => number,
): MediaHearing {
  const running = new Map<string, SharedHearing>()

  const hear = async (media: StoredMedia, options: HearingOptions): Promise<Hearing> => {
    const { source, script, hasAudio, durationMs } = media
    if (script) return { kind: 'heard', words: script.flatMap(({ words }) => words) }
    if (!hasAudio) return { kind: 'silent' }
    const file = await storage.readyFile(source)
    await mkdir(notesFolder, { recursive: true })
    const notesFile = join(notesFolder, media.mediaId)
    const notes = await openHearingNotes(notesFile)
    const startedAt = now()
    const { words, isForeign } = await listener.listen(tools.readSound(file, options.signal), {
      signal: options.signal,
      notes,
      onHeard: (knownMs, heardMs) => {
        const remainingMs = Math.max(0, (durationMs ?? 0) - knownMs)
        options.onProgress?.((now() - startedAt) * (remainingMs / heardMs))
      },
    })
    await rm(notesFile, { force: true })
    if (isForeign) return { kind: 'unknown-language' }
    return words.length > 0 ? { kind: 'heard', words } : { kind: 'silent' }
  }

  const begin = (media: StoredMedia): SharedHearing => {
    const controller = new AbortController()
    const callers = new Set<HearingOptions>()
    const outcome = hear(media, {
      signal: AbortSignal.any([controller.signal, stopped]),
      onProgress: (remainingMs) => {
        for (const { onProgress } of callers) onProgress?.(remainingMs)
      },
    })
    return { outcome, callers, controller }
  }

  return async (media, options) => {
    const { signal } = options
    signal?.throwIfAborted()
    const shared = running.get(media.mediaId) ?? begin(media)
    running.set(media.mediaId, shared)
    shared.callers.add(options)
    const givenUp = new Promise<never>((_, reject) => {
      signal?.addEventListener('abort', () => reject(signal.reason as Error), { once: true })
    })
    try {
      return await Promise.race([shared.outcome, givenUp])
    } finally {
      shared.callers.delete(options)
      if (shared.callers.size === 0) {
        running.delete(media.mediaId)
        shared.controller.abort()
      }
    }
  }
}
