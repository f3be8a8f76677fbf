import type { RenderUrgency } from '@kavrix/service-records'

/** Who waits for which render, and how urgently. Everything about their order follows from this. */
export type RenderWaits = {
  /** Somebody waits, still waits, or waits no more. Whoever is silent for long has gone. */
  note: (renderId: string, waiter: string, urgency: RenderUrgency) => void
  /** The renders that somebody waits for, the most urgent first. */
  row: () => string[]
}

type Wait = { renderId: string; urgency: RenderUrgency; patience: NodeJS.Timeout }

/** A hidden page asks only once a minute. */
const PATIENCE_MS = 200_000

export function createRenderWaits(onChange: () => void): RenderWaits {
  /** In the order in which they began. */
  const waits = new Map<string, Wait>()

  const end = (key: string): void => {
    clearTimeout(waits.get(key)?.patience)
    waits.delete(key)
  }
  const giveUp = (key: string): void => {
    end(key)
    onChange()
  }
  const waitedFor = (urgency: RenderUrgency): string[] =>
    [...waits.values()].flatMap((wait) => (wait.urgency === urgency ? wait.renderId : []))

  return {
    note: (renderId, waiter, urgency) => {
      const key = `${renderId} ${waiter}`
      const earlier = waits.get(key)
      if (earlier?.urgency === urgency) return void earlier.patience.refresh()
      end(key)
      if (urgency !== 'none') {
        const patience = setTimeout(giveUp, PATIENCE_MS, key).unref()
        waits.set(key, { renderId, urgency, patience })
      }
      onChange()
    },
    // Orders are all to be had, the oldest first; of previews, people look at the newest.
    row: () => [...new Set([...waitedFor('order'), ...waitedFor('preview').toReversed()])],
  }
}
