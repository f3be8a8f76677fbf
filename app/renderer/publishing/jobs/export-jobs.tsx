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
import { useTranslation } from 'react-i18next'

import { type DownloadFile, useDownloadFile } from '../../features/downloads/index.ts'
import type { NameStoredMediaOf } from '../../features/local-media/index.ts'
import { type Domain, useDomain } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { noteRunningWork, type WorkNote } from '../../shell/interrupted-work/index.ts'
import { useLogOutLoss } from '../../shell/log-out.tsx'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'
import type { CompleteRevision } from '../renders/index.ts'

export type JobContext = {
  domain: Domain
  cache: QueryClient
  downloadFile: DownloadFile
  isDesktopApp: boolean
  completeRevision: CompleteRevision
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

type ExportJobsProps = { nameStoredMedia: NameStoredMediaOf; children: ReactNode }

/** Downloads and posts wait here for their renders, above every screen, until the person signs out. */
export function ExportJobsProvider({ nameStoredMedia, children }: ExportJobsProps) {
  const { t } = useTranslation('shared', { keyPrefix: 'log_out' })
  const { domain } = useDomain()
  const cache = useQueryClient()
  const downloadFile = useDownloadFile()
  const { isDesktopApp } = useDesktopApp()
  const completeRevision = useCompleteRevision(nameStoredMedia)
  const running = useRef(new Set<AbortController>())
  const [isBusy, setBusy] = useState(false)
  useBeforeUnloadGuard(isBusy)
  useLogOutLoss(
    'jobs',
    isBusy && {
      title: t('title'),
      description: t('description'),
      leaveLabel: t('leave'),
      stayLabel: t('stay'),
    },
  )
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
        return await job({
          domain,
          cache,
          downloadFile,
          isDesktopApp,
          completeRevision,
          signal: life.signal,
        })
      } finally {
        forgetNote()
        running.current.delete(life)
        setBusy(running.current.size > 0)
      }
    },
    [domain, cache, downloadFile, isDesktopApp, completeRevision],
  )
  return <RunJobContext value={run}>{children}</RunJobContext>
}

function useCompleteRevision(nameStoredMedia: NameStoredMediaOf): CompleteRevision {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const app = useDesktopApp()
  return useCallback(
    async (projectId, revision, options) => {
      if (!app.isDesktopApp) return { revision }
      const { completeRevision } = await import('../../features/local-media/index.ts')
      const place = { domain, cache, projectId }
      const library = app.media
      return completeRevision({ ...options, ...place, revision, library, nameStoredMedia })
    },
    [domain, cache, app, nameStoredMedia],
  )
}
