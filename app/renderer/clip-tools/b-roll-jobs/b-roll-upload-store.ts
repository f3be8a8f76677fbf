import type { BrollClip } from '../../editor/media/b-roll-clips.ts'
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
  let jobs: readonly BrollJob[] = []
  const listeners = new Set<() => void>()

  function replace(next: readonly BrollJob[]): void {
    jobs = next
    for (const listener of listeners) listener()
  }

  return {
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    getJobs: () => jobs,
    add(job: Omit<BrollJob, 'id' | 'progress'>): void {
      replace([...jobs, { ...job, id: crypto.randomUUID(), progress: null }])
    },
    setProgress(id: string, progress: number | null): void {
      if (!jobs.some((job) => job.id === id && job.progress !== progress)) return
      replace(jobs.map((job) => (job.id === id ? { ...job, progress } : job)))
    },
    remove(id: string): void {
      replace(jobs.filter((job) => job.id !== id))
    },
  }
}
