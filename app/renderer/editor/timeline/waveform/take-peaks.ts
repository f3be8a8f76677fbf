/*
 * Keeps the waveforms of fresh recordings by media id, outside React, and renders their readers
 * again when the map changes.
 */
import { useSyncExternalStore } from 'react'

export type TakePeaks = { peaks: readonly number[]; duration: number }

const takes = new Map<string, TakePeaks>()
const listeners = new Set<() => void>()

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

function notify(): void {
  for (const listener of listeners) listener()
}

/** Gives a fresh recording its waveform at once. */
export function setTakePeaks(mediaId: string, take: TakePeaks): void {
  takes.set(mediaId, take)
  notify()
}

export function clearTakePeaks(mediaId: string): void {
  // Listeners hear of it only if there was something to remove.
  if (takes.delete(mediaId)) notify()
}

export function useTakePeaks(mediaId: string): TakePeaks | undefined {
  // Returns the stored object itself, as useSyncExternalStore needs an unchanged snapshot to stay
  // identical between renders.
  return useSyncExternalStore(subscribe, () => takes.get(mediaId))
}
