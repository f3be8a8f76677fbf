import { useQueryClient } from '@tanstack/react-query'
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react'

import { useDownloadFile } from '../../features/downloads/index.ts'
import { useLightCopyQuestion } from '../../features/light-copies/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { useRunningWorkLoss } from '../../shell/log-out.tsx'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'
import { useIsMounted } from '../../shell/use-is-mounted.ts'
import type { MayUseCopies, SendUsedFiles } from '../renders/index.ts'
import { resumeDownloads } from './download-job.ts'
import type { RunJob } from './job.ts'
import { handOverOrders } from './kept-orders.ts'
import { resumePosts } from './post-job.ts'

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
  const sendUsedFiles = useSendUsedFiles()
  const { mayUseCopies, question } = useMayUseCopies()
  const userId = useUser().user?.id ?? ''
  const isSignedIn = useIsMounted()
  const running = useRef(new Set<AbortController>())
  const [isBusy, setBusy] = useState(false)
  useBeforeUnloadGuard(isBusy, () => handOverOrders() === running.current.size)
  useRunningWorkLoss(isBusy, 'description')
  useEffect(() => {
    const jobs = running.current
    return () => jobs.forEach((job) => job.abort())
  }, [])

  const run = useCallback<RunJob>(
    async (job) => {
      const life = new AbortController()
      running.current.add(life)
      setBusy(true)
      try {
        return await job({
          userId,
          domain,
          cache,
          downloadFile,
          isDesktopApp,
          sendUsedFiles,
          mayUseCopies,
          signal: life.signal,
        })
      } finally {
        running.current.delete(life)
        setBusy(running.current.size > 0)
      }
    },
    [userId, domain, cache, downloadFile, isDesktopApp, sendUsedFiles, mayUseCopies],
  )
  useEffect(() => {
    void resumeDownloads(run, userId, { domain, cache })
    void resumePosts(run, userId, isSignedIn)
  }, [run, userId, isSignedIn, domain, cache])
  return (
    <RunJobContext value={run}>
      {children}
      {question}
    </RunJobContext>
  )
}

function useSendUsedFiles(): SendUsedFiles {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const app = useDesktopApp()
  return useCallback(
    async (revision, options) => {
      if (!app.isDesktopApp) return undefined
      const { sendUsedFiles } = await import('../../features/local-media/index.ts')
      return sendUsedFiles({ ...options, ...revision, domain, cache, library: app.media })
    },
    [domain, cache, app],
  )
}

function useMayUseCopies() {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const app = useDesktopApp()
  const { ask, dialog: question } = useLightCopyQuestion()
  const mayUseCopies = useCallback<MayUseCopies>(
    async (saved, signal) => {
      if (!app.isDesktopApp) return true
      const { findMissingOriginal } =
        await import('../../features/light-copies/missing-original.ts')
      const name = await findMissingOriginal({ ...saved, domain, cache }, app.media)
      return name === undefined || ask(name, signal)
    },
    [domain, cache, app, ask],
  )
  return { mayUseCopies, question }
}
