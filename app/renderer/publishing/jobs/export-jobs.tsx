import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react'

import { type DownloadFile, useDownloadFile } from '../../features/downloads/index.ts'
import { type Domain, useDomain } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { useRunningWorkNote } from '../../shell/interrupted-work/index.ts'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'

export type JobContext = {
  domain: Domain
  cache: QueryClient
  downloadFile: DownloadFile
  isDesktopApp: boolean
  /** Aborts when the person signs out. */
  signal: AbortSignal
}

/** What a crash would cut off: the download of a project, by its id, or a post of that name. */
export type JobNote = { kind: 'download' | 'post'; subject: string }

export type RunJob = <Outcome>(
  note: JobNote,
  job: (context: JobContext) => Promise<Outcome>,
) => Promise<Outcome>

const RunJobContext = createContext<RunJob | undefined>(undefined)

export function useRunExportJob(): RunJob {
  const run = useContext(RunJobContext)
  if (!run) throw new Error('useRunExportJob must be used within an ExportJobsProvider')
  return run
}

/** Downloads and posts wait here for their renders, above every screen, until the person signs out. */
export function ExportJobsProvider({ children }: { children: ReactNode }) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const downloadFile = useDownloadFile()
  const { isDesktopApp } = useDesktopApp()
  const running = useRef(new Map<AbortController, JobNote>())
  const [notes, setNotes] = useState<JobNote[]>([])
  const subjectOf = (asked: JobNote['kind']) => notes.find(({ kind }) => kind === asked)?.subject
  useBeforeUnloadGuard(notes.length > 0)
  useRunningWorkNote('download', subjectOf('download'))
  useRunningWorkNote('post', subjectOf('post'))
  useEffect(() => {
    const jobs = running.current
    return () => jobs.forEach((_note, job) => job.abort())
  }, [])

  const run = useCallback<RunJob>(
    async (note, job) => {
      const life = new AbortController()
      running.current.set(life, note)
      setNotes([...running.current.values()])
      try {
        return await job({ domain, cache, downloadFile, isDesktopApp, signal: life.signal })
      } finally {
        running.current.delete(life)
        setNotes([...running.current.values()])
      }
    },
    [domain, cache, downloadFile, isDesktopApp],
  )
  return <RunJobContext value={run}>{children}</RunJobContext>
}
