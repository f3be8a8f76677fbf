const KEY_PREFIX = 'kavrix-editor-draft-session:'

export type DraftSessionRef = { sessionId: string; baseRevision: number }

/**
 * The draft session that this window last used for each project. It lies in session storage only
 * between one page and the next, so that a duplicated window never shares a session.
 */
const remembered = readStoredDraftSessions()
let isWatchingPage = false

export function rememberedDraftSession(projectId: string): DraftSessionRef | undefined {
  return remembered.get(projectId)
}

export function rememberDraftSession(
  projectId: string,
  { sessionId, baseRevision }: DraftSessionRef,
): void {
  remembered.set(projectId, { sessionId, baseRevision })
  if (isWatchingPage) return
  isWatchingPage = true
  window.addEventListener('pagehide', storeDraftSessions)
  window.addEventListener('pageshow', ({ persisted }) => {
    if (persisted) readStoredDraftSessions()
  })
}

function storeDraftSessions(): void {
  try {
    for (const [projectId, session] of remembered) {
      sessionStorage.setItem(KEY_PREFIX + projectId, JSON.stringify(session))
    }
  } catch {
    remembered.clear()
  }
}

/** Takes the sessions out of the storage. */
function readStoredDraftSessions(): Map<string, DraftSessionRef> {
  const sessions = new Map<string, DraftSessionRef>()
  try {
    for (const key of Object.keys(sessionStorage)) {
      if (!key.startsWith(KEY_PREFIX)) continue
      const session = parseSession(sessionStorage.getItem(key))
      sessionStorage.removeItem(key)
      if (session) sessions.set(key.slice(KEY_PREFIX.length), session)
    }
  } catch {
    sessions.clear()
  }
  return sessions
}

function parseSession(text: string | null): DraftSessionRef | undefined {
  try {
    const { sessionId, baseRevision } = JSON.parse(text ?? '') as Record<string, unknown>
    const isValid = typeof sessionId === 'string' && typeof baseRevision === 'number'
    return isValid ? { sessionId, baseRevision } : undefined
  } catch {
    return undefined
  }
}
