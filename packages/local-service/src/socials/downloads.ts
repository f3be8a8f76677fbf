import { randomUUID } from 'node:crypto'

import type { Jobs } from '../jobs.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { DrawnMedia } from '../samples/drawn-media.ts'
import { presenterScriptOf } from '../samples/presenters.ts'
import type { RecordStore } from '../store/record-store.ts'
import { type ImportRange, type ImportSource, videoOf } from './import-source.ts'

export type StoredImport = ImportSource & {
  id: string
  userId: string
  status: 'DOWNLOADING' | 'IMPORTED' | 'FAILED'
  percent: number
  mediaId: string
  kind: string | null
  range: ImportRange
  projectId: string | null
  attempt: number
  failureCode: string | null
  failureReason: string | null
  createdAt: string
}

type Order = ImportSource & Pick<StoredImport, 'userId' | 'kind' | 'range' | 'projectId'>

/** Imports on their way into the library. */
export type Downloads = {
  find: (importId: string) => StoredImport | undefined
  runningOf: (userId: string) => StoredImport[]
  begin: (order: Order) => StoredImport
  retry: (failed: StoredImport) => StoredImport
  /** Lets the next import that runs end in this failure. */
  failNext: (code: string) => void
}

type Collaborators = { store: RecordStore; media: MediaShelf; drawn: DrawnMedia; jobs: Jobs }

const PERCENT_STEP = 20
const FRAME = { width: 1280, height: 720 }
/** Drawing hours of video would take as long; a minute stands in for them. */
const LONGEST_DRAWN_SECONDS = 60

export function createDownloads(
  { store, media, drawn, jobs }: Collaborators,
  now: () => number,
): Downloads {
  const imports = store.table<StoredImport>('socialImports')
  const plannedFailures: string[] = []

  const report = (id: string, changes: Partial<StoredImport>): StoredImport => {
    const { mediaId, status, percent, failureCode } = imports.change(id, changes)
    media.change(mediaId, { import: { importId: id, status, percent, code: failureCode } })
    return imports.get(id)!
  }

  const download = async (id: string): Promise<void> => {
    for (let percent = 0; percent < 100; percent += PERCENT_STEP) {
      report(id, { percent })
      await jobs.pause(1)
    }
    const failureCode = plannedFailures.shift()
    if (failureCode) return void report(id, { status: 'FAILED', failureCode })
    const imported = report(id, { percent: 100, status: 'IMPORTED' })
    const { title, seconds } = videoOf(imported)
    const { range, mediaId } = imported
    const length = range ? (range.endMs - range.startMs) / 1_000 : seconds
    const script = presenterScriptOf(title, Math.min(length, LONGEST_DRAWN_SECONDS))
    drawn.fill(media.get(mediaId)!, { title, script, ...FRAME })
  }

  const run = ({ id }: StoredImport): void => jobs.run('An import', () => download(id))
  for (const entry of imports.all()) if (entry.status === 'DOWNLOADING') run(entry)

  return {
    find: (importId) => imports.get(importId),
    runningOf: (userId) =>
      imports.all().filter((entry) => entry.userId === userId && entry.status === 'DOWNLOADING'),
    begin: (order) => {
      const { userId, projectId } = order
      const { mediaId } = media.add({
        userId,
        fileName: `${videoOf(order).title}.mp4`,
        contentType: 'video/mp4',
        sizeBytes: 0,
        kind: 'SOCIAL_VIDEO',
        projectIds: projectId ? [projectId] : [],
      })
      const id = randomUUID()
      const entry = imports.put(id, {
        ...order,
        id,
        mediaId,
        status: 'DOWNLOADING',
        percent: 0,
        attempt: 1,
        failureCode: null,
        failureReason: null,
        createdAt: new Date(now()).toISOString(),
      })
      run(entry)
      return entry
    },
    retry: ({ id, attempt }) => {
      const again = { status: 'DOWNLOADING', failureCode: null, failureReason: null } as const
      const retried = report(id, { ...again, percent: 0, attempt: attempt + 1 })
      run(retried)
      return retried
    },
    failNext: (code) => void plannedFailures.push(code),
  }
}
