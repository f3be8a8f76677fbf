import { createLive } from '../../../foundation/live-value/index.ts'
import type { TakeRaw } from '../report/index.ts'
import type { SessionTake } from './finished-recording.ts'
import { type PartOutline, placeTake, type RetakeTarget } from './parts.ts'
import type { RecordedMedia } from './take-recorder.ts'

type ClosingTake = { outline: PartOutline; target: RetakeTarget | undefined }

/**
 * The parts in playing order. A recorder may need seconds to hand over its file, so a stopped take
 * is first "closing": it already counts, and takes its place when the file is there.
 */
export function createPartList(onEmptyTake: () => void) {
  const state = createLive({ parts: [] as SessionTake[], closing: [] as ClosingTake[] })
  const urls: string[] = []
  let takeCount = 0
  let arrivals = Promise.resolve()

  const setParts = (parts: SessionTake[]) => state.set({ ...state.get(), parts })

  function arrive(take: ClosingTake, raw: TakeRaw, media: RecordedMedia | undefined): void {
    let { parts, closing } = state.get()
    if (!closing.includes(take)) return
    if (media) {
      const url = URL.createObjectURL(media.blob)
      urls.push(url)
      parts = placeTake(parts, { ...take.outline, ...media, url, raw }, take.target)
    }
    state.set({ parts, closing: closing.filter((other) => other !== take) })
    if (!media) onEmptyTake()
  }

  return {
    state,
    add(media: Promise<RecordedMedia | undefined>, raw: TakeRaw, target?: RetakeTarget): void {
      const { durationMs, startWord, endWord } = raw
      const id = String(++takeCount)
      const slot = target?.kind === 'replace' ? target.slot : id
      const take = { outline: { id, slot, durationMs, startWord, endWord }, target }
      state.set({ ...state.get(), closing: [...state.get().closing, take] })
      arrivals = arrivals.then(async () => arrive(take, raw, await media))
    },
    /** The list as it will be once every closing take has arrived. */
    expected(): PartOutline[] {
      const { parts, closing } = state.get()
      return closing.reduce<PartOutline[]>(
        (placed, { outline, target }) => placeTake(placed, outline, target),
        parts,
      )
    },
    async settled(): Promise<SessionTake[]> {
      while (state.get().closing.length > 0) await arrivals
      return state.get().parts
    },
    removeAt: (position: number) => setParts(state.get().parts.toSpliced(position, 1)),
    insertAt: (position: number, part: SessionTake) =>
      setParts(state.get().parts.toSpliced(position, 0, part)),
    /** Takes that are still closing don't come back either. */
    clear(): void {
      state.set({ parts: [], closing: [] })
    },
    dispose(): void {
      void arrivals.then(() => urls.forEach((url) => URL.revokeObjectURL(url)))
    },
  }
}
