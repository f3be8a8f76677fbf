import { storedRecord } from '../../foundation/stored-values/index.ts'

const storedHeadlines = storedRecord('kavrix.typed-headlines')
const MAX_REMEMBERED = 100

/** How the headline of a project was typed, which one that is drawn in capitals doesn't tell. */
export function typedHeadlineOf(projectId: string): string | null {
  const typed = storedHeadlines.read()[projectId]
  return typeof typed === 'string' ? typed : null
}

export function rememberTypedHeadline(projectId: string, typed: string): void {
  const { [projectId]: _earlier, ...others } = storedHeadlines.read()
  const entries = [...Object.entries(others), [projectId, typed]].slice(-MAX_REMEMBERED)
  storedHeadlines.write(Object.fromEntries(entries))
}
