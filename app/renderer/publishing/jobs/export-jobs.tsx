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
import { noteRunningWork, type WorkNote } from '../../shell/interrupted-work/index.ts'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'

export type JobContext = {
  domain: Domain
  cache: QueryClient
  downloadFile: DownloadFile
  isDesktopApp: boolean
  /** Aborts when the person signs out. */
  signal: AbortSignal
}

export type RunJob = <Outcome>(
  note: WorkNote,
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
  const running = useRef(new Set<AbortController>())
  const [isBusy, setBusy] = useState(false)
  useBeforeUnloadGuard(isBusy)
  useEffect(() => {
    const jobs = running.current
    return () => jobs.forEach((job) => job.abort())
  }, [])

  const run = useCallback<RunJob>(
    async (note, job) => {
      const life = new AbortController()
      const forgetNote = noteRunningWork(note)
      running.current.add(life)
      setBusy(true)
      try {
        return await job({ domain, cache, downloadFile, isDesktopApp, signal: life.signal })
      } finally {
        forgetNote()
        running.current.delete(life)
        setBusy(running.current.size > 0)
      }
    },
    [domain, cache, downloadFile, isDesktopApp],
  )
  return <RunJobContext value={run}>{children}</RunJobContext>
}
