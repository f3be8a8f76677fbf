import { z } from 'zod/mini'

import { storedJson } from '../../foundation/stored-values/index.ts'
import { noteRunningWork } from '../../shell/interrupted-work/index.ts'
import type { RenderOrder } from '../renders/index.ts'

const keptDownload = z.object({
  projectId: z.string(),
  revision: z.number(),
  fps: z.number(),
  fileName: z.string(),
  settingsLabel: z.string(),
  exportedProject: z.nullable(
    z.object({ id: z.string(), outputType: z.enum(['clip', 'video']), collectionId: z.string() }),
  ),
})
type KeptDownload = z.infer<typeof keptDownload>
type StartedDownload = RenderOrder & Omit<KeptDownload, 'revision'>

/** The downloads of this page, which still go on. */
const ownKeys = new Set<string>()

const prefixOf = (userId: string): string => `kavrix:downloads:${userId}:`

/**
 * Keeps a download on disk until the given function is called, for the next page to go on with it.
 * Before its revision is saved nobody could, and a crash is told of instead.
 */
export function keepDownload(userId: string, { revision, ...order }: StartedDownload): () => void {
  const { projectId, fps, fileName, settingsLabel, exportedProject } = order
  const key = prefixOf(userId) + crypto.randomUUID()
  let forget = noteRunningWork({ kind: 'download', subjectId: projectId, name: fileName })
  let isOver = false
  const keep = (saved: number): void => {
    if (isOver) return
    const kept = { projectId, revision: saved, fps, fileName, settingsLabel, exportedProject }
    ownKeys.add(key)
    if (!storedJson(key).write(kept satisfies KeptDownload)) return
    forget()
    forget = () => {
      storedJson(key).clear()
      ownKeys.delete(key)
    }
  }
  if (typeof revision === 'number') keep(revision)
  else revision().then(keep, () => {})
  return () => {
    isOver = true
    forget()
  }
}

/** The downloads that a page of this person had not finished when it ended. Each is handed out once. */
export function takeKeptDownloads(userId: string): KeptDownload[] {
  const keys = Object.keys(localStorage).filter(
    (key) => key.startsWith(prefixOf(userId)) && !ownKeys.has(key),
  )
  return keys.flatMap((key) => {
    const { data } = keptDownload.safeParse(storedJson(key).read())
    storedJson(key).clear()
    return data ?? []
  })
}
