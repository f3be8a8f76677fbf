import type { RecordStore } from '../../store/record-store.ts'

/** What a run does: it hears and looks at so many milliseconds of film, and makes so many results. */
type Work = 'preparing' | 'results'

/** Before anything has been done here: milliseconds for each one of film, and for each result. */
const USUAL: Record<Work, number> = { preparing: 1 / 8, results: 4_000 }

/** How fast this computer works, as its latest runs have shown: nobody knows what else keeps it busy. */
export function createPace(store: RecordStore) {
  const paces = store.table<{ msForOne: number }>('paces')
  const paceOf = (work: Work): number => paces.get(work)?.msForOne ?? USUAL[work]
  return {
    timeFor: (work: Work, amount: number): number => paceOf(work) * amount,
    learn: (work: Work, amount: number, tookMs: number): void => {
      if (amount > 0) paces.put(work, { msForOne: (paceOf(work) + tookMs / amount) / 2 })
    },
  }
}

export type Pace = ReturnType<typeof createPace>

export const filmMsOf = (videos: readonly { durationMs: number | null }[]): number =>
  videos.reduce((sum, { durationMs }) => sum + (durationMs ?? 0), 0)
