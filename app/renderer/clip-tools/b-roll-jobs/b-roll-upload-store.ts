import type { BrollClip } from '../../editor/media/b-roll-clips.ts'
import { createLive } from '../../foundation/live-value/index.ts'
import type { ClipSpan, SourceRange } from '../kept-time.ts'
import type { BrollFile, BrollVideoFile } from './b-roll-file.ts'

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

/** The sentence that a file was picked for. */
export type BrollSlot = Pick<BrollJob, 'projectId' | 'rowKey' | 'sentence' | 'replaced'> & {
  span: ClipSpan
}

/** A video that outlasts its sentence, until somebody says which part of it to show. */
export type BrollTrim = {
  /** An address of the file, which opens until the trim ends. */
  previewUrl: string
  openedAt: number
  slot: BrollSlot
  file: BrollVideoFile
}

type Work = {
  preparing: readonly BrollSlot[]
  trims: readonly BrollTrim[]
  jobs: readonly BrollJob[]
}

const NO_WORK: Work = { preparing: [], trims: [], jobs: [] }

export type BrollUploadStore = ReturnType<typeof createBrollUploadStore>

export function createBrollUploadStore() {
  const { get, set, subscribe } = createLive(NO_WORK)
  const change = (part: Partial<Work>) => set({ ...get(), ...part })

  return {
    subscribe,
    getJobs: () => get().jobs,
    getTrims: () => get().trims,
    getPreparing: () => get().preparing,
    isBusy: () => Object.values(get()).some((list) => list.length > 0),
    async prepare<File>(slot: BrollSlot, file: Promise<File>): Promise<File> {
      change({ preparing: [...get().preparing, slot] })
      return file.finally(() =>
        change({ preparing: get().preparing.filter((other) => other !== slot) }),
      )
    },
    askForTrim(slot: BrollSlot, file: BrollVideoFile): void {
      const previewUrl = URL.createObjectURL(file.file)
      change({ trims: [...get().trims, { previewUrl, openedAt: Date.now(), slot, file }] })
    },
    endTrim(previewUrl: string): void {
      URL.revokeObjectURL(previewUrl)
      change({ trims: get().trims.filter((trim) => trim.previewUrl !== previewUrl) })
    },
    add({ span: _span, ...slot }: BrollSlot, file: BrollFile, video: BrollJob['video']): void {
      const job = { ...slot, file, video, id: crypto.randomUUID(), progress: null }
      change({ jobs: [...get().jobs, job] })
    },
    setProgress(id: string, progress: number | null): void {
      const { jobs } = get()
      if (!jobs.some((job) => job.id === id && job.progress !== progress)) return
      change({ jobs: jobs.map((job) => (job.id === id ? { ...job, progress } : job)) })
    },
    remove: (id: string): void => change({ jobs: get().jobs.filter((job) => job.id !== id) }),
  }
}
