import { type Domain, RENDER_URGENCIES, type RenderUrgency } from '../../foundation/api/index.ts'
import { storedText } from '../../foundation/stored-values/index.ts'

/**
 * Names this window to the service. A reload keeps the name: otherwise a download that is cancelled
 * afterwards would still be waited for by the page before.
 */
const WAITER = nameOfWindow()

function nameOfWindow(): string {
  const stored = storedText('kavrix:render-waiter', () => sessionStorage)
  const name = stored.read() ?? crypto.randomUUID()
  stored.write(name)
  return name
}

/** By render: how urgently each place of this page waits for it. */
const waits = new Map<string, RenderUrgency[]>()

/** The renders that somebody has looked at here, and may come back to. */
const seen = new Set<string>()

/** What this page says of itself when it asks for a render. */
export const waitOf = (renderId: string) => ({
  waiter: WAITER,
  urgency:
    RENDER_URGENCIES.find((urgency) => waits.get(renderId)?.includes(urgency)) ??
    (seen.has(renderId) ? 'later' : 'none'),
})

/** A request is a first look; whoever goes on waiting says so. */
export const FIRST_LOOK = { waiter: WAITER, urgency: 'preview' } as const

/** The service makes what somebody waits for, until the returned function is called. */
export function waitForRender(
  domain: Domain,
  { projectId, id }: { projectId: string; id: string },
  urgency: 'order' | 'preview',
): () => void {
  // If this gets lost, the next poll says the same, or the service notices that none comes.
  const tell = () =>
    void domain
      .getProjectRendersContext()
      .get(projectId, id, waitOf(id))
      .catch(() => undefined)
  waits.set(id, [...(waits.get(id) ?? []), urgency])
  if (urgency === 'preview') seen.add(id)
  tell()
  return () => {
    const left = [...(waits.get(id) ?? [])]
    left.splice(left.indexOf(urgency), 1)
    if (left.length > 0) waits.set(id, left)
    else waits.delete(id)
    tell()
  }
}
