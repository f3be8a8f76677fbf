import type { RenderUrgency } from '@kavrix/service-records'

/** Who waits for which render, and how urgently. Everything about their order follows from this. */
export type RenderWaits = {
  /** Somebody waits, still waits, or waits no more. */
  note: (renderId: string, waiter: string, urgency: RenderUrgency) => void
  /** Whether somebody waits for a render already. */
  has: (renderId: string, waiter: string) => boolean
  /** Forgets those that wait in vain. */
  drop: (isInVain: (renderId: string, urgency: RenderUrgency) => boolean) => void
  /** The renders that somebody waits for, the most urgent first. */
  row: () => string[]
}

type Wait = { renderId: string; urgency: RenderUrgency; patience?: NodeJS.Timeout }

/** A hidden page asks only once a minute. */
const PATIENCE_MS = 200_000

const keyOf = (renderId: string, waiter: string): string => `${renderId} ${waiter}`

export function createRenderWaits(onChange: () => void): RenderWaits {
  /** In the order in which they began. */
  const waits = new Map<string, Wait>()

  const note: RenderWaits['note'] = (renderId, waiter, urgency) => {
    const key = keyOf(renderId, waiter)
    const earlier = waits.get(key)
    if ((earlier?.urgency ?? 'none') === urgency) return void earlier?.patience?.refresh()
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
  const waitedFor = (urgency: RenderUrgency): string[] =>
    [...waits.values()].flatMap((wait) => (wait.urgency === urgency ? wait.renderId : []))

  return {
    note,
    has: (renderId, waiter) => waits.has(keyOf(renderId, waiter)),
    drop: (isInVain) => {
      for (const [key, { renderId, urgency, patience }] of waits) {
        if (!isInVain(renderId, urgency)) continue
        clearTimeout(patience)
        waits.delete(key)
      }
    },
    // Orders are all to be had, the oldest first; of previews, people look at the newest.
    row: () => {
      const [orders, previews, later] = [
        waitedFor('order'),
        waitedFor('preview').toReversed(),
        waitedFor('later').toReversed(),
      ]
      return [...new Set([...orders, ...previews, ...later])]
    },
  }
}
