import type { RenderUrgency } from '@kavrix/service-records'

/** Who waits for which render, and how urgently. Everything about their order follows from this. */
export type RenderWaits = {
  /** Somebody waits, still waits, or waits no more. */
  note: (renderId: string, waiter: string, urgency: RenderUrgency) => void
  /** The most urgent first. */
  row: () => Pick<Wait, 'renderId' | 'urgency'>[]
}

type Wait = { renderId: string; urgency: RenderUrgency; patience?: NodeJS.Timeout }

/** A hidden page asks only once a minute. */
const PATIENCE_MS = 200_000

export function createRenderWaits(onChange: () => void): RenderWaits {
  /** In the order in which they began. */
  const waits = new Map<string, Wait>()

  const note: RenderWaits['note'] = (renderId, waiter, urgency) => {
    const key = `${renderId} ${waiter}`
    const earlier = waits.get(key)
    if (earlier?.urgency === urgency) return void earlier.patience?.refresh()
    clearTimeout(earlier?.patience)
    waits.delete(key)
    if (urgency !== 'none') {
      // Whoever is silent for long has gone.
      const leave = (): void => note(renderId, waiter, urgency === 'order' ? 'none' : 'later')
      const patience = urgency === 'later' ? undefined : setTimeout(leave, PATIENCE_MS).unref()
      waits.set(key, { renderId, urgency, patience })
    }
    onChange()
  }
  const waitsOf = (urgency: RenderUrgency): Wait[] =>
    [...waits.values()].filter((wait) => wait.urgency === urgency)

  return {
    note,
    // Orders are all to be had, the oldest first; of previews, people look at the newest.
    row: () => [
      ...waitsOf('order'),
      ...waitsOf('preview').toReversed(),
      ...waitsOf('later').toReversed(),
    ],
  }
}
