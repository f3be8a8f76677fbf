import type { BrollClip } from '../../editor/media/b-roll-clips.ts'
import { createLive } from '../../foundation/live-value/index.ts'
import type { SourceRange } from '../kept-time.ts'
import type { BrollFile } from './b-roll-file.ts'

export type BrollJob = {
  id: string
  projectId: string
  rowKey: number
  sentence: SourceRange
  file: BrollFile
  /** `durationSecs` is where the used part ends in the file, not its length. */
  video: { contentInSecs: number; durationSecs: number } | null
  replaced: BrollClip | null
  /** From 0 to 1 while bytes are being sent. */
  progress: number | null
}

export type BrollUploadStore = ReturnType<typeof createBrollUploadStore>

export function createBrollUploadStore() {
  const { get: getJobs, set: replace, subscribe } = createLive<readonly BrollJob[]>([])

  return {
    subscribe,
    getJobs,
    add(job: Omit<BrollJob, 'id' | 'progress'>): void {
      replace([...getJobs(), { ...job, id: crypto.randomUUID(), progress: null }])
    },
    setProgress(id: string, progress: number | null): void {
      const jobs = getJobs()
      if (!jobs.some((job) => job.id === id && job.progress !== progress)) return
      replace(jobs.map((job) => (job.id === id ? { ...job, progress } : job)))
    },
    remove(id: string): void {
      replace(getJobs().filter((job) => job.id !== id))
    },
  }
}
